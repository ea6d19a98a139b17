// Converts numbers as people and spreadsheets write them ("1,200.5", "3-", or "(3)" for -3) to the plain form that the
// functions of base/ParseNumber.h read.
#pragma once

#include <string>
#include <string_view>

namespace hc {

// Removes commas and "¤", wherever they are. If the text is no number, the result isn't one, either.
std::string PlainNumber(std::string_view text);

}  // namespace hc
