// Writes the log of each start to a new file, in the subfolder "marllog" of the data folder. Also adds errors to the
// running match's sync trace (MatchTracer). So the trace shows at which point of the match an error happened.
#pragma once

#include <fstream>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "client/common/LoggerCoreAdapter.h"

namespace hc {

class LoggerHandler : private ILogListener {
public:
    ~LoggerHandler() override { CloseStreamWriter(); }

    // Opens the log file. If the file can't be written, only a warning is logged.
    void Init();
    void CloseStreamWriter();
    // Adds the queued errors to the match's trace. Errors from other threads are queued, since only the main thread may
    // use a match.
    void TraceWaitingErrors();

private:
    void OnLog(std::string_view message, std::string_view stackTrace, LogType type) override;

    std::ofstream writer;  // needs no lock, since OnLog is called for one line at a time
    std::mutex m_lock;
    std::vector<std::pair<LogType, std::string>> m_waitingErrors;
};

}  // namespace hc
