// The log in a file below the data folder, one for each start. Errors also go into the trace of the running match,
// where they stand beside the turn in which they happened.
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

    // A file that can't be written costs a warning.
    void Init();
    void CloseStreamWriter();
    // A match is the main thread's: errors of the others wait for this call.
    void TraceWaitingErrors();

private:
    void OnLog(std::string_view message, std::string_view stackTrace, LogType type) override;

    std::ofstream writer;  // the adapter brings one line at a time
    std::mutex m_lock;
    std::vector<std::pair<LogType, std::string>> m_waitingErrors;
};

}  // namespace hc
