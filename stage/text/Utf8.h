// Texts are UTF-8; whoever draws or edits them needs single characters.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc {

// The character that begins at `offset`, which moves past it. A byte that belongs to no character gives U+FFFD.
char32_t ReadCharacter(std::string_view text, size_t& offset);
void AppendCharacter(std::string& text, char32_t character);
// Where the character before `offset` begins.
size_t PreviousCharacter(std::string_view text, size_t offset);
size_t CountCharacters(std::string_view text);

}  // namespace hc
