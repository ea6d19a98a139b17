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
// A file in the persistent folder decides: "vescor.txt" whether the game logs, "debug.txt" for the intranet.
void CheckIsEnabledVescorDebugLog();
void CheckIsEnabledVescorIntranet();

// Our texts are UTF-8 already.
inline std::string GetUtf8String(std::string_view unicodeString) {
    return std::string(unicodeString);
}
// The digits to the base 32, the lowest first.
std::string Convert10To32(int64_t n);
std::string ConvertToAsc(int64_t a);

}  // namespace RUKGame::SDKUtils
