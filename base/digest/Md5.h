// Computes MD5 digests, for example to compare the table files of two clients.
#pragma once

#include <string>
#include <string_view>

namespace hc {

// Returns the digest as 32 hexadecimal digits in lower case.
std::string Md5Text(std::string_view content);

}  // namespace hc
