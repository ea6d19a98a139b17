// Prints the log to the terminal as long as this object exists: everything if `isVerbose`, otherwise only errors.
#pragma once

#include <iostream>
#include <mutex>

#include "base/Debug.h"

namespace hc {

class TerminalLog : private ILogger {
public:
    explicit TerminalLog(bool isVerbose) : m_isVerbose(isVerbose) { Debug::set_logger(this); }
    ~TerminalLog() override { Debug::set_logger(nullptr); }

private:
    bool enabled() const override { return m_isVerbose; }
    void Log(std::string_view message) override { Write("", message); }
    void LogWarning(std::string_view message) override { Write("Warning: ", message); }
    void LogError(std::string_view message) override { Write("Error: ", message); }

    void Write(std::string_view kind, std::string_view message) {
        const std::lock_guard guard(m_lock);
        std::cerr << kind << message << '\n';
    }

    const bool m_isVerbose;
    std::mutex m_lock;
};

}  // namespace hc
