// Passes each line of the log to listeners: the consoles, the log file, the log's port and the error reports. The
// program's own logger still gets the same lines as without this adapter. There is a single adapter for the whole
// process, because the local servers (module `standin`) may run in the same process, and their threads may be logging
// while a client is destroyed.
#pragma once

#include <mutex>
#include <string_view>
#include <vector>

#include "base/Debug.h"
#include "base/EnumNames.h"

namespace hc {

enum class LogType { Error, Assert, Warning, Log, Exception };
HC_ENUM_NAMES(LogType, Error, Assert, Warning, Log, Exception)

constexpr bool IsError(LogType type) {
    return type != LogType::Warning && type != LogType::Log;
}

class ILogListener {
public:
    virtual ~ILogListener() = default;
    // Called on the thread that logs, for one line at a time. It must not log anything itself.
    virtual void OnLog(std::string_view message, std::string_view stackTrace, LogType type) = 0;
};

class LoggerCoreAdapter : private ILogger {
public:
    // The words with which the stack trace of a script error begins.
    static constexpr std::string_view kTraceback = "stack traceback:";

    // Installs the adapter in front of the program's logger. With `wantsAll`, listeners get all lines. Otherwise they
    // get the lines that the program's logger wants: all of them, or only errors.
    static void Install(bool wantsAll);
    static void Uninstall();

    static void AddListener(ILogListener& listener);
    // Removes the listener. After that, no thread is inside its OnLog any more.
    static void RemoveListener(ILogListener& listener);

private:
    static LoggerCoreAdapter& Get();

    bool enabled() const override { return m_wantsAll || m_nextWantsAll; }
    void Log(std::string_view message) override;
    void LogWarning(std::string_view message) override;
    void LogError(std::string_view message) override;
    void LogException(const std::exception& exception) override;

    // Passes a line to the listeners. Returns the program's logger, or nullptr if that logger doesn't want the line.
    ILogger* Tell(std::string_view text, LogType type);

    std::mutex m_lock;
    std::vector<ILogListener*> m_listeners;
    ILogger* m_next = nullptr;
    bool m_nextWantsAll = false;
    bool m_wantsAll = false;
};

}  // namespace hc
