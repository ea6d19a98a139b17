// Returns the current date by the server's clock, in the device's time zone.
#pragma once

#include <chrono>
#include <cstdint>

#include "base/Clock.h"
#include "client/common/ServerTime.h"

namespace hc {

inline std::chrono::year_month_day ServerDate() {
    const int64_t now = ServerTime::Instance().mTime();
    const std::chrono::sys_seconds local{std::chrono::seconds(now + Clock::ZoneOffset(now))};
    return std::chrono::floor<std::chrono::days>(local);
}

}  // namespace hc
