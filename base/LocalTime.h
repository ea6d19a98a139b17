// The Clock's date and time in the device's zone, as text: for the names of files and the lines of logs. Any thread.
#pragma once

#include <string>

namespace hc {

// By a pattern of strftime.
std::string LocalTimeText(const char* pattern);
// "09:05:03.007"
std::string LocalTimeOfDay();

}  // namespace hc
