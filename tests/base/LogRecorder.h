// Records what is logged while this object exists, as lines that begin with "error: ", "warning: " or "log: ".
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Debug.h"

namespace hc {

class LogRecorder : private ILogger {
public:
    explicit LogRecorder(bool isEnabled = true) : m_isEnabled(isEnabled) { Debug::set_logger(this); }
    ~LogRecorder() override { Debug::set_logger(nullptr); }
    LogRecorder(const LogRecorder&) = delete;
    LogRecorder& operator=(const LogRecorder&) = delete;

    // Returns the lines that were logged since the last call.
    std::vector<std::string> Take() { return std::exchange(m_lines, {}); }

private:
    bool enabled() const override { return m_isEnabled; }
    void Log(std::string_view message) override { m_lines.push_back("log: " + std::string(message)); }
    void LogWarning(std::string_view message) override { m_lines.push_back("warning: " + std::string(message)); }
    void LogError(std::string_view message) override { m_lines.push_back("error: " + std::string(message)); }

    bool m_isEnabled;
    std::vector<std::string> m_lines;
};

}  // namespace hc
