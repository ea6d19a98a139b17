// A second, simpler console with a tab for each type of message. A drag with two fingers shows or hides it.
#pragma once

#include <array>
#include <deque>
#include <mutex>
#include <string>

#include "client/common/LoggerCoreAdapter.h"
#include "stage/tools/DeveloperWindow.h"

namespace hc {

class GuiConsole : public DeveloperWindow, private ILogListener {
public:
    static constexpr size_t MAX_LOG = 250;
    enum Tab { kAll, kLogs, kErrors, kWarnings, kTabs };

    // May be called from any thread.
    void LogMsgCallback(std::string_view message, std::string_view stackTrace, LogType type);
    size_t CountOf(Tab tab) const;

    bool Visible = false;

protected:
    void OnEnabled() override { LoggerCoreAdapter::AddListener(*this); }
    void OnDisabled() override { LoggerCoreAdapter::RemoveListener(*this); }
    void OnUpdate(const StageTime& time) override;
    void OnWindow() override;

private:
    struct LogData {
        std::string str;
        LogType type;
    };

    void OnLog(std::string_view message, std::string_view stackTrace, LogType type) override {
        LogMsgCallback(message, stackTrace, type);
    }
    void DrawLines(const std::deque<LogData>& list);

    mutable std::mutex m_lock;  // guards the two members below
    std::array<std::deque<LogData>, kTabs> m_lists;
    bool m_bPauseLog = false;
    double CoolDown_ = 0;
};

}  // namespace hc
