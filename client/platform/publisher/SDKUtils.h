// Small helpers of the publisher's services, and their debug log, which is silent unless it is switched on.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Singleton.h"

namespace RUKGame::SDKUtils {

struct Switches : hc::Singleton<Switches> {
    bool IS_ENABLED_VESCOR_INTRANET = false;
    bool IS_VESCOR_DEBUG_LOG = false;
};

void SDKDebug(std::string_view title, std::string_view info);
// These switch something on if a file exists in the persistent folder, and off if it doesn't. "vescor.txt" is for the
// game's log, except for errors, and "debug.txt" for IS_ENABLED_VESCOR_INTRANET.
void CheckIsEnabledVescorDebugLog();
void CheckIsEnabledVescorIntranet();

// Returns the text unchanged, since all our texts are UTF-8.
inline std::string GetUtf8String(std::string_view unicodeString) {
    return std::string(unicodeString);
}
// Returns the digits of `n` in base 32, the lowest digit first.
std::string Convert10To32(int64_t n);
// Returns one digit: "0" to "9", then "A" for 10, "B" for 11, and so on.
std::string ConvertToAsc(int64_t a);

}  // namespace RUKGame::SDKUtils
