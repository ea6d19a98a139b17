// People and spreadsheets write numbers in many ways: "1,200.5", "3-", or "(3)" for -3. This gives their plain form, which
// both families of ParseNumber.h read.
#pragma once

#include <string>
#include <string_view>

namespace hc {

// Commas and "¤" don't count, wherever they stand. What is no number doesn't become one.
std::string PlainNumber(std::string_view text);

}  // namespace hc
