// Masks the words of a list with asterisks, in one pass from left to right. Where several begin at one place the first
// of the list wins, even over a longer one; matches never overlap, and letter case counts.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

class DirtyWordFilter {
public:
    void load(const std::vector<std::string>& words);

    // Without any word in the list, true for every text.
    bool ContainDirtyWord(std::string_view word) const;
    // The text keeps its length, as the game counts it.
    std::string DirtyWordErases(std::string_view word) const;
    // These would look past characters that are strewn in between, but none is counted as such.
    bool ContainDirtyWordEx(std::string_view word) const { return ContainDirtyWord(word); }
    std::string DirtyWordErasesEx(std::string_view word) const { return DirtyWordErases(word); }

    static std::string cleanDirtyWord(std::string_view match);

private:
    // The word with which the text begins; empty when there is none.
    std::string_view MatchAtStart(std::string_view text) const;

    std::array<std::vector<std::string>, 256> m_byFirstByte;  // each in the order of the list
    bool m_isEmpty = true;
};

}  // namespace hc
