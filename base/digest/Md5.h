// The digest by which table files are told apart in a match trace.
#pragma once

#include <string>
#include <string_view>

namespace hc {

// 32 hexadecimal digits in lower case.
std::string Md5Text(std::string_view content);

}  // namespace hc
