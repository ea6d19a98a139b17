// The Clock's date and time in the device's zone, as text: for the names of files and the lines of logs. May be called
// from any thread.
#pragma once

#include <string>

namespace hc {

// Returns the time in the format `pattern`, as for strftime.
std::string LocalTimeText(const char* pattern);
// Returns the time as "09:05:03.007".
std::string LocalTimeOfDay();

}  // namespace hc
