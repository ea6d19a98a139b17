/*
 * Decodes and encodes UTF-8 one character at a time. ReadCharacter moves its offset by at least
 * one byte even when the input is invalid, so CountCharacters, which calls it until the text ends,
 * always finishes.
 */
#include "stage/text/Utf8.h"

namespace hc {

namespace {

constexpr char32_t kReplacementCharacter = 0xFFFD;
constexpr char32_t kLastCharacter = 0x10FFFF;

bool IsContinuation(char byte) {
    return (static_cast<uint8_t>(byte) & 0xC0) == 0x80;
}

}  // namespace

char32_t ReadCharacter(std::string_view text, size_t& offset) {
    const auto first = static_cast<uint8_t>(text[offset++]);
    if (first < 0x80) return first;
    // The first byte tells how many follow: 0xE4 gives 2. 0xC0 and 0xC1 give 0, because they could
    // only begin overlong forms.
    const int more = first >= 0xF0 && first < 0xF8 ? 3 : first >= 0xE0 ? 2 : first >= 0xC2 ? 1 : 0;
    if (more == 0 || first >= 0xF8) return kReplacementCharacter;
    char32_t character = first & (0x3F >> more);
    // `offset` moves on only after success. So 0xE4 followed by "A" yields U+FFFD, and the next
    // call still reads the "A".
    size_t at = offset;
    for (int i = 0; i < more; ++i, ++at) {
        if (at >= text.size() || !IsContinuation(text[at])) return kReplacementCharacter;
        character = character << 6 | (static_cast<uint8_t>(text[at]) & 0x3F);
    }
    constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};  // smaller ones have a shorter form
    const bool isSurrogate = character >= 0xD800 && character <= 0xDFFF;
    if (character < kSmallest[more] || isSurrogate || character > kLastCharacter) return kReplacementCharacter;
    offset = at;
    return character;
}

void AppendCharacter(std::string& text, char32_t character) {
    const auto add = [&text](char32_t byte) { text += static_cast<char>(static_cast<uint8_t>(byte)); };
    if (character < 0x80) {
        add(character);
        return;
    }
    // U+4E2D needs two further bytes: 0xE0 | 4 gives 0xE4, then six bits each give 0xB8 and 0xAD.
    const int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    add((more == 1 ? 0xC0 : more == 2 ? 0xE0 : 0xF0) | character >> (6 * more));
    for (int i = more - 1; i >= 0; --i) add(0x80 | (character >> (6 * i) & 0x3F));
}

size_t PreviousCharacter(std::string_view text, size_t offset) {
    if (offset == 0) return 0;
    --offset;
    while (offset > 0 && IsContinuation(text[offset])) --offset;
    return offset;
}

size_t CountCharacters(std::string_view text) {
    size_t count = 0;
    for (size_t offset = 0; offset < text.size(); ++count) ReadCharacter(text, offset);
    return count;
}

}  // namespace hc
