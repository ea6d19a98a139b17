// Dates, digests and questions about the application, for screens and scripts. The other functions of these namespaces
// stand with their topic: Texts.h, Geometry.h, Hierarchy.h, and in the rooms above.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/Clock.h"

namespace hc {

namespace CommonFunction {

// --- time
// The device's local time in seconds since the year 1.
double TickTime();
// From a number of seconds since 1970; throws FormatError for anything else.
Clock::Date GetTime(std::string_view seconds);
// Seconds since 1970 of a date in the device's zone, 0 for an empty text; throws FormatError for what is no date.
int64_t ConvertStrTimeInt(std::string_view text);
int32_t ConvertDateTimeInt(Clock::Date date);

// --- digests, in capitals
std::string StringToMD5(std::string_view text);
// With a "-" between the pairs. False when there is no such file.
bool GetFileMD5(const std::string& path, std::string& digest);

// --- the application
std::string GetLoadLevelName();
std::string GetApplicationPaltform();
// The folder of the game's own package.
std::string GetDataPath();
void SaveResVersion();
// Only web addresses open.
void OpenURL(const std::string& url);
inline void Check3DtouchSupport() {}

// --- for developers
enum class LogKind { Error = 0, Warning = 2, Log = 3 };
// Silent unless GlobalConst::IS_OPENORRELEASE is set.
void DebugLog(std::string_view message, LogKind kind);
bool IsDebugMode();
// Stops where a debugger watches; does nothing without one.
void Break();

}  // namespace CommonFunction

namespace Extension {
// In milliseconds.
int64_t ToUnixTime(Clock::Date date);
}  // namespace Extension

}  // namespace hc
