// Stands between Debug and the logger that the program has set. That one gets all that it got before; besides, every
// line goes to the listeners: consoles, file and port. There is one for the whole process, because a thread of the
// stand-ins may be in the middle of a line while a client ends.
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
    // On the thread that logs, one call at a time. It must not log itself.
    virtual void OnLog(std::string_view message, std::string_view stackTrace, LogType type) = 0;
};

class LoggerCoreAdapter : private ILogger {
public:
    // With these words the trace of a script's error begins.
    static constexpr std::string_view kTraceback = "stack traceback:";

    // Unless it `wantsAll`, only errors pass where the program's logger wants no more.
    static void Install(bool wantsAll);
    static void Uninstall();

    static void AddListener(ILogListener& listener);
    // When it returns, no thread is inside the listener any more.
    static void RemoveListener(ILogListener& listener);

private:
    static LoggerCoreAdapter& Get();

    bool enabled() const override { return m_wantsAll || m_nextWantsAll; }
    void Log(std::string_view message) override;
    void LogWarning(std::string_view message) override;
    void LogError(std::string_view message) override;
    void LogException(const std::exception& exception) override;

    // Returns the program's logger, if it wants such a line.
    ILogger* Tell(std::string_view text, LogType type);

    std::mutex m_lock;
    std::vector<ILogListener*> m_listeners;
    ILogger* m_next = nullptr;
    bool m_nextWantsAll = false;
    bool m_wantsAll = false;
};

}  // namespace hc
