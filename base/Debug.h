// The log. Messages go to the logger that the program installs; without a logger they are dropped. The level is tested
// before anything is formatted, so a dropped message costs only the test of two variables. A failed assertion is only
// logged, so the code after it must be safe by itself.
#pragma once

#include <atomic>
#include <exception>
#include <initializer_list>
#include <string_view>

#include "base/Format.h"

namespace hc {

class ILogger {
public:
    virtual ~ILogger() = default;
    // Returns false if only errors and exceptions should be logged.
    virtual bool enabled() const = 0;
    virtual void Log(std::string_view message) = 0;
    virtual void LogWarning(std::string_view message) = 0;
    virtual void LogError(std::string_view message) = 0;
    virtual void LogException(const std::exception& exception) { LogError(exception.what()); }
};

class Debug {
public:
    // Installs a logger, which isn't owned and must outlive its installation; nullptr removes it. Calls the logger's
    // enabled() only once, here, so a later change of the result has no effect. Waits until other threads have finished
    // writing to the previous logger, which may then be destroyed.
    static void set_logger(ILogger* logger);
    static ILogger* logger() { return s_logger; }

    static void Log(std::string_view message) {
        if (IsLogging()) Write(&ILogger::Log, message);
    }
    template <class... Args>
    static void LogFormat(std::string_view pattern, const Args&... args) {
        if (IsLogging()) Write(&ILogger::Log, pattern, {FormatArg(args)...});
    }
    static void LogWarning(std::string_view message) {
        if (IsLogging()) Write(&ILogger::LogWarning, message);
    }
    template <class... Args>
    static void LogWarningFormat(std::string_view pattern, const Args&... args) {
        if (IsLogging()) Write(&ILogger::LogWarning, pattern, {FormatArg(args)...});
    }

    // Errors and exceptions are logged whenever there is a logger, whatever its enabled() returned.
    static void LogException(const std::exception& exception) {
        if (s_logger) Write(exception);
    }
    static void LogError(std::string_view message) {
        if (s_logger) Write(&ILogger::LogError, message);
    }
    template <class... Args>
    static void LogErrorFormat(std::string_view pattern, const Args&... args) {
        if (s_logger) Write(&ILogger::LogError, pattern, {FormatArg(args)...});
    }

    static void Assert(bool condition, std::string_view message = "Assertion failed.") {
        if (!condition && IsLogging()) Write(&ILogger::LogError, message);
    }
    template <class... Args>
    static void AssertFormat(bool condition, std::string_view pattern, const Args&... args) {
        if (!condition && IsLogging()) Write(&ILogger::LogError, pattern, {FormatArg(args)...});
    }

    static inline std::atomic<bool> logEnabled = true;

private:
    static bool IsLogging() { return logEnabled && s_logger; }

    static void Write(const std::exception& exception);
    static void Write(void (ILogger::*log)(std::string_view), std::string_view message);
    static void Write(void (ILogger::*log)(std::string_view), std::string_view pattern,
                      std::initializer_list<FormatArg> args);

    static inline std::atomic<ILogger*> s_logger = nullptr;
};

}  // namespace hc
