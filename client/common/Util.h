// Functions that scripts call under the name Util: lowercase MD5 digests, paths of scripts, and log functions with
// their own log level. Util::ClearMemory is in the module `script`.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Debug.h"
#include "base/Event.h"
#include "base/Singleton.h"

namespace hc {

namespace Util {

class Settings : public Singleton<Settings> {
public:
    int logLevel = 1;  // 0: nothing, 1: errors, 2: warnings too
    // Raised with the stack trace of an error that has just been logged, so that a console can show both together.
    Event<std::string_view> onStackTrace;
};

std::string md5(std::string_view text);
inline std::string HashToMD5Hex(std::string_view text) {
    return md5(text);
}
// Throws Error when the file can't be read.
std::string md5file(const std::string& path);

std::string LuaPath(std::string_view name);

template <class... Args>
void LogWarningFormat(std::string_view pattern, const Args&... args) {
    if (Settings::Instance().logLevel > 1) Debug::LogWarningFormat(pattern, args...);
}
template <class... Args>
void LogErrorFormat(std::string_view pattern, const Args&... args) {
    if (Settings::Instance().logLevel > 0) Debug::LogErrorFormat(pattern, args...);
}
void LogError(std::string_view message, std::string_view stackTrace = {});

bool isApplePlatform();
// These do nothing. Classes are bound to scripts by reflection, so there is no list of generated bindings to save or
// check.
inline void AddWrap(std::string_view className) {}
inline void SaveWrapList() {}
inline bool CheckEnvironment() {
    return true;
}
inline int CheckRuntimeFile() {
    return 0;
}

}  // namespace Util

namespace Utilities {

// Properties of an Android phone's display, read once. All values are 0 on other devices.
class DisplayMetricsAndroid : public Singleton<DisplayMetricsAndroid> {
public:
    DisplayMetricsAndroid();

    float Density = 0;
    int DensityDPI = 0;
    int HeightPixels = 0;
    int WidthPixels = 0;
    float ScaledDensity = 0;
    float XDPI = 0;
    float YDPI = 0;
};

}  // namespace Utilities

}  // namespace hc

namespace IM::Utils {

class Tracing : public hc::Singleton<Tracing> {
public:
    bool EnableTrace = false;
};

inline void Trace(std::string_view message) {
    if (Tracing::Instance().EnableTrace) hc::Debug::Log(message);
}

}  // namespace IM::Utils
