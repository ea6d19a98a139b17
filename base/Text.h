// Small operations on texts. The pieces that they return are views into the text that was given.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace hc {

std::string_view Trim(std::string_view text);
// Empty pieces stay; a text without the separator is one piece.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
// ASCII letters only: names of files, keys and templates.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with);

}  // namespace hc
