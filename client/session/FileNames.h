// Names for the files that a match leaves behind.
#pragma once

#include <ctime>
#include <string>
#include <string_view>

namespace hc {

// The local time as strftime writes it.
std::string LocalTimeText(std::time_t time, const char* pattern);

// An id within the name of a file. Ids come from servers, and none of them may lead to another folder.
std::string FileNamePart(std::string_view id);

}  // namespace hc
