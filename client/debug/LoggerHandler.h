// Writes the log to a file in the data folder's subfolder "marllog", a new one for each start. Also adds errors to the
// running match's sync trace (MatchTracer). So the trace shows at which point of the match an error happened.
#pragma once

#include <fstream>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "client/debug/log/LoggerCoreAdapter.h"

namespace hc {

class LoggerHandler : private ILogListener {
public:
    ~LoggerHandler() override { CloseStreamWriter(); }

    // Opens the file. If that can't be written, only a warning is logged.
    void Init();
    void CloseStreamWriter();
    // Adds the errors that other threads have logged to the match's trace. They are queued until this call, since only
    // the main thread may use a match.
    void TraceWaitingErrors();

private:
    void OnLog(std::string_view message, std::string_view stackTrace, LogType type) override;

    std::ofstream writer;  // needs no lock, since OnLog is called for one line at a time
    std::mutex m_lock;
    std::vector<std::pair<LogType, std::string>> m_waitingErrors;
};

}  // namespace hc
