/*
 * Sorts the words into 256 lists by first byte, so that a search compares only words that can
 * begin at the current position. Both searches step through the text with MatchAtStart().
 */
#include "client/common/DirtyWordFilter.h"

#include "client/common/Texts.h"

namespace hc {

void DirtyWordFilter::load(const std::vector<std::string>& words) {
    m_byFirstByte = {};
    m_isEmpty = words.empty();
    for (const std::string& word : words) {
        // Empty words are skipped, because an empty result of MatchAtStart() means that nothing
        // matched.
        if (!word.empty()) m_byFirstByte[static_cast<uint8_t>(word[0])].push_back(word);
    }
}

// Comparing bytes is enough, since in UTF-8 no character begins with a byte that occurs inside another one.
std::string_view DirtyWordFilter::MatchAtStart(std::string_view text) const {
    // The text must not be empty. The cast keeps bytes from 128 on from becoming negative indices.
    for (const std::string& word : m_byFirstByte[static_cast<uint8_t>(text[0])]) {
        if (text.starts_with(word)) return word;
    }
    return {};
}

bool DirtyWordFilter::ContainDirtyWord(std::string_view word) const {
    for (size_t at = 0; at < word.size(); ++at) {
        if (!MatchAtStart(word.substr(at)).empty()) return true;
    }
    return m_isEmpty;
}

std::string DirtyWordFilter::DirtyWordErases(std::string_view word) const {
    std::string masked;
    while (!word.empty()) {
        const std::string_view match = MatchAtStart(word);
        masked += match.empty() ? std::string(1, word[0]) : cleanDirtyWord(match);
        // Moves on by at least one byte, so the loop ends. With the word "bad", "a bad" becomes "a
        // ***".
        word.remove_prefix(std::max<size_t>(match.size(), 1));
    }
    return masked;
}

std::string DirtyWordFilter::cleanDirtyWord(std::string_view match) {
    return std::string(GameUtils::GetStringLength(match), '*');
}

}  // namespace hc
