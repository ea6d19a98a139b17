// Masks forbidden words with asterisks, in one pass from left to right. If several words begin at the same position,
// the first in the list wins, even over a longer one. Matches never overlap, and are case-sensitive.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

class DirtyWordFilter {
public:
    void load(const std::vector<std::string>& words);

    // Returns whether the text contains a word of the list. True for every text if the list is empty.
    bool ContainDirtyWord(std::string_view word) const;
    // Returns the text with its forbidden words masked. Its length in UTF-16 units stays the same.
    std::string DirtyWordErases(std::string_view word) const;
    // Variants that should also find words with extra characters between their letters. No such characters are defined,
    // so the variants do the same as ContainDirtyWord and DirtyWordErases.
    bool ContainDirtyWordEx(std::string_view word) const { return ContainDirtyWord(word); }
    std::string DirtyWordErasesEx(std::string_view word) const { return DirtyWordErases(word); }

    static std::string cleanDirtyWord(std::string_view match);

private:
    // Returns the forbidden word with which the text begins, or an empty text if there is none.
    std::string_view MatchAtStart(std::string_view text) const;

    std::array<std::vector<std::string>, 256> m_byFirstByte;  // words by their first byte, in the list's order
    bool m_isEmpty = true;
};

}  // namespace hc
