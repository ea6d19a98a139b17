// Log functions with their own log level, for the module `account` and for scripts. By default only errors are logged.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/Debug.h"
#include "base/Singleton.h"

namespace IMLog {

class LogManager : public hc::Singleton<LogManager> {
public:
    enum Level { kNothing, kErrors, kWarnings, kAll };

    int logLevel = kErrors;
    // Called with the stack trace of each line that Log, LogWarning or LogError writes.
    std::function<void(const std::string&)> actionLogStackTrace;

    static void Log(std::string_view message, std::string_view stackTrace = {});
    static void LogWarning(std::string_view message, std::string_view stackTrace = {});
    static void LogError(std::string_view message, std::string_view stackTrace = {});

    template <class... Args>
    static void LogFormat(std::string_view pattern, const Args&... args) {
        if (Instance().logLevel >= kAll) hc::Debug::LogFormat(pattern, args...);
    }
    template <class... Args>
    static void LogWarningFormat(std::string_view pattern, const Args&... args) {
        if (Instance().logLevel >= kWarnings) hc::Debug::LogWarningFormat(pattern, args...);
    }
    template <class... Args>
    static void LogErrorFormat(std::string_view pattern, const Args&... args) {
        if (Instance().logLevel >= kErrors) hc::Debug::LogErrorFormat(pattern, args...);
    }

private:
    void Write(Level level, void (*log)(std::string_view), std::string_view message, std::string_view stackTrace);
};

}  // namespace IMLog
