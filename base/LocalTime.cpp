#include "base/LocalTime.h"

#include <ctime>

#include "base/Clock.h"
#include "base/Format.h"

namespace hc {

namespace {

std::string TextOf(std::time_t time, const char* pattern) {
    std::tm local{};
    localtime_r(&time, &local);
    char text[64];
    return std::string(text, std::strftime(text, sizeof text, pattern, &local));
}

}  // namespace

std::string LocalTimeText(const char* pattern) {
    return TextOf(Clock::UnixSeconds(), pattern);
}

std::string LocalTimeOfDay() {
    const int64_t now = std::chrono::floor<std::chrono::milliseconds>(Clock::SystemTime().time_since_epoch()).count();
    return Format("{0}.{1:D3}", TextOf(now / 1000, "%H:%M:%S"), now % 1000);
}

}  // namespace hc
