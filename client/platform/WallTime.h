// The device's local time. Times are in seconds since 1970 on the local calendar, without a time zone, as
// in ParseDateTime().
#pragma once

#include <cstdint>
#include <ctime>
#include <string>

#include "base/Clock.h"

namespace hc::WallTime {

inline constexpr int64_t kHour = 3600;

inline int64_t Of(int64_t unixSeconds) {
    return unixSeconds + Clock::ZoneOffset(unixSeconds);
}

inline int64_t Now() {
    return Of(Clock::UnixSeconds());
}

inline std::tm PartsOf(int64_t moment) {
    const auto seconds = static_cast<std::time_t>(moment);
    std::tm parts{};
    gmtime_r(&seconds, &parts);
    return parts;
}

// Formats a time. The pattern is strftime's.
inline std::string Text(int64_t moment, const char* pattern) {
    const std::tm parts = PartsOf(moment);
    char text[64];
    return {text, std::strftime(text, sizeof(text), pattern, &parts)};
}

}  // namespace hc::WallTime
