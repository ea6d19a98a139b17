// Small operations on texts. Trim and Split return views into the text that they are given.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace hc {

std::string_view Trim(std::string_view text);
// Splits a text, and keeps empty pieces. A text without the separator is one piece.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::vector<std::string_view> Split(std::string_view text, std::string_view separator);
// ToLower and ToUpper change ASCII letters only, which is enough for file names and identifiers.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with);

}  // namespace hc
