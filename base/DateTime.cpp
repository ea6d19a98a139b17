/*
 * Turns a date and an optional time into one number of seconds by parsing the two separately and
 * adding the results. A failure in either makes the whole result nullopt.
 */
#include "base/DateTime.h"

#include <chrono>

#include "base/ParseNumber.h"
#include "base/Text.h"

namespace hc {

namespace {

std::optional<int64_t> ParseDate(std::string_view text) {
    // One slash anywhere makes it the separator, so "2031/05-17" has two parts and is refused.
    const auto parts = Split(text, text.find('/') == std::string_view::npos ? '-' : '/');
    if (parts.size() != 3) return std::nullopt;
    const auto year = ParseNumber<int16_t>(parts[0]);
    const auto month = ParseNumber<uint8_t>(parts[1]);
    const auto day = ParseNumber<uint8_t>(parts[2]);
    if (!year || !month || !day) return std::nullopt;
    const std::chrono::year_month_day date{std::chrono::year(*year), std::chrono::month(*month),
                                           std::chrono::day(*day)};
    // Refuses days such as 30 February, which the conversion below would otherwise carry over into
    // March.
    if (!date.ok()) return std::nullopt;
    return std::chrono::sys_days(date).time_since_epoch().count() * kDay;
}

std::optional<int64_t> ParseTime(std::string_view text) {
    constexpr int kLimits[] = {24, 60, 60};
    const auto parts = Split(text, ':');
    if (parts.size() < 2 || parts.size() > 3) return std::nullopt;
    int64_t seconds = 0;
    // Runs three times even without seconds, so that the units fit: "18:30" gives 18, then 1110,
    // then 66600.
    for (size_t i = 0; i < 3; ++i) {
        const auto value = i < parts.size() ? ParseNumber<uint8_t>(parts[i]) : 0;
        if (!value || *value >= kLimits[i]) return std::nullopt;
        seconds = seconds * 60 + *value;
    }
    return seconds;
}

}  // namespace

std::optional<int64_t> ParseDateTime(std::string_view text) {
    text = Trim(text);
    const size_t blank = text.find(' ');
    const auto date = ParseDate(text.substr(0, blank));
    // Without a blank, the date above took the whole text and the time counts as midnight.
    const auto time = blank == std::string_view::npos ? 0 : ParseTime(Trim(text.substr(blank)));
    if (!date || !time) return std::nullopt;
    return *date + *time;
}

}  // namespace hc
