// Names for the files that a match leaves behind.
#pragma once

#include <ctime>
#include <string>
#include <string_view>

namespace hc {

// The local time as strftime writes it.
std::string LocalTimeText(std::time_t time, const char* pattern);

// Ids come from servers. Within a file's name they may hold letters, digits, '-', '_' and '.'; the rest becomes '_'.
std::string FileNamePart(std::string_view id);

}  // namespace hc
