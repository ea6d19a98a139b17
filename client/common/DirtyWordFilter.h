// Masks the words of a list with asterisks, in one pass from left to right. If several words begin at the same
// position, the first in the list wins, even over a longer one. Matches never overlap, and letter case counts.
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
    // These were meant to ignore characters that are strewn into a word. No character is defined as such, so they do
    // the same as ContainDirtyWord and DirtyWordErases.
    bool ContainDirtyWordEx(std::string_view word) const { return ContainDirtyWord(word); }
    std::string DirtyWordErasesEx(std::string_view word) const { return DirtyWordErases(word); }

    static std::string cleanDirtyWord(std::string_view match);

private:
    // Returns the word of the list with which the text begins, or an empty text.
    std::string_view MatchAtStart(std::string_view text) const;

    std::array<std::vector<std::string>, 256> m_byFirstByte;  // the words by their first byte, in the list's order
    bool m_isEmpty = true;
};

}  // namespace hc
