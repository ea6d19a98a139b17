// Functions for dates, MD5 digests and the application, which screens and scripts use. The namespace CommonFunction has
// more functions in Texts.h, Geometry.h, Hierarchy.h and in higher modules.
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
// Converts seconds since 1970 to a date. Throws FormatError if the text isn't a number, and RangeError if the date is
// too far away.
Clock::Date GetTime(std::string_view seconds);
// Converts a date in the device's time zone to seconds since 1970, and an empty text to 0. Throws FormatError for any
// other text.
int64_t ConvertStrTimeInt(std::string_view text);
int32_t ConvertDateTimeInt(Clock::Date date);

// --- MD5 digests, in uppercase
std::string StringToMD5(std::string_view text);
// Computes the digest of a file, with a "-" between the bytes. Returns false if the file can't be read.
bool GetFileMD5(const std::string& path, std::string& digest);

// --- the application
std::string GetLoadLevelName();
std::string GetApplicationPaltform();
// Returns the folder with the data that came with the program.
std::string GetDataPath();
void SaveResVersion();
// Opens a web page in the browser. Ignores addresses that aren't web pages.
void OpenURL(const std::string& url);
inline void Check3DtouchSupport() {}

// --- for developers
enum class LogKind { Error = 0, Warning = 2, Log = 3 };
// Writes a message to the log, but only if GlobalConst::IS_OPENORRELEASE is set.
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
