// Functions for dates, digests and the application, for screens and scripts. Other functions of these namespaces are in
// Texts.h, Geometry.h, Hierarchy.h and in higher modules.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/Clock.h"

namespace hc {

namespace CommonFunction {

// --- time
// Returns the device's local time in seconds since the year 1.
double TickTime();
// Converts seconds since 1970. Throws FormatError for what is no number, and RangeError for what is too far away.
Clock::Date GetTime(std::string_view seconds);
// Converts a date in the device's time zone to seconds since 1970, and an empty text to 0. Throws FormatError for any
// other text.
int64_t ConvertStrTimeInt(std::string_view text);
int32_t ConvertDateTimeInt(Clock::Date date);

// --- MD5 digests in capitals
std::string StringToMD5(std::string_view text);
// Writes the digest with a "-" between the bytes. Returns false if the file can't be read.
bool GetFileMD5(const std::string& path, std::string& digest);

// --- the application
std::string GetLoadLevelName();
std::string GetApplicationPaltform();
// Returns the folder of the game's own package.
std::string GetDataPath();
void SaveResVersion();
// Opens a web page. Ignores addresses of any other kind.
void OpenURL(const std::string& url);
inline void Check3DtouchSupport() {}

// --- for developers
enum class LogKind { Error = 0, Warning = 2, Log = 3 };
// Does nothing unless GlobalConst::IS_OPENORRELEASE is set.
void DebugLog(std::string_view message, LogKind kind);
bool IsDebugMode();
// Stops the program in an attached debugger; does nothing without one.
void Break();

}  // namespace CommonFunction

namespace Extension {
// Returns milliseconds since 1970.
int64_t ToUnixTime(Clock::Date date);
}  // namespace Extension

}  // namespace hc
