// Functions that read, append and count the characters of UTF-8 texts.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc {

// Returns the character that begins at `offset`, and moves `offset` past it. An invalid byte yields U+FFFD.
char32_t ReadCharacter(std::string_view text, size_t& offset);
void AppendCharacter(std::string& text, char32_t character);
// Returns the offset at which the character before `offset` begins.
size_t PreviousCharacter(std::string_view text, size_t offset);
size_t CountCharacters(std::string_view text);

}  // namespace hc
