// Dates and times as people write them into tables, without any time zone.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace hc {

inline constexpr int64_t kDay = 24 * 60 * 60;  // in seconds

// Parses "2031-05-17 18:30:00" to seconds since 1970. The seconds, or the whole time, may be missing.
std::optional<int64_t> ParseDateTime(std::string_view text);

}  // namespace hc
