/*
 * Sets switches by whether marker files exist, without reading them, and writes numbers in base
 * 32.
 */
#include "client/platform/publisher/SDKUtils.h"

#include <filesystem>

#include "base/Debug.h"
#include "client/common/GlobalConst.h"

namespace RUKGame::SDKUtils {

using hc::Debug;

namespace {

bool HasFile(const char* name) {
    return std::filesystem::exists(hc::GlobalConst::PersistentDataPath() / name);
}

}  // namespace

void SDKDebug(std::string_view title, std::string_view info) {
    if (Switches::Instance().IS_VESCOR_DEBUG_LOG) Debug::LogFormat("调试日志输.[{0}] = [{1}]", title, info);
}

void CheckIsEnabledVescorDebugLog() {
    const bool logs = HasFile("vescor.txt");
    // Logged before logEnabled changes, so that switching the log off can still be reported.
    Debug::LogFormat("The log is {0}.", logs ? "on" : "off");
    Debug::logEnabled = logs;
    Switches::Instance().IS_VESCOR_DEBUG_LOG = false;
}

void CheckIsEnabledVescorIntranet() {
    Switches::Instance().IS_ENABLED_VESCOR_INTRANET = HasFile("debug.txt");
}

std::string Convert10To32(int64_t n) {
    // The lowest digit is written outside the loop, so 0 gives "0". For 1000 it is 1000 & 31 = 8,
    // then 1000 >> 5 = 31 gives "V", and the result is "8V".
    std::string digits = ConvertToAsc(n & 31);
    for (; n > 31; n >>= 5) digits += ConvertToAsc((n >> 5) & 31);
    return digits;
}

std::string ConvertToAsc(int64_t a) {
    return a >= 10 && a <= 255 ? std::string(1, static_cast<char>('A' + a - 10)) : std::to_string(a);
}

}  // namespace RUKGame::SDKUtils
