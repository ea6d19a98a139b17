// Collects the errors in the log for the crash service: each one once in a run, and kMost at most. So what is logged as
// an error needs no report of its own.
#pragma once

#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/Singleton.h"
#include "client/common/LoggerCoreAdapter.h"

namespace hc {

class ErrorReports : public Singleton<ErrorReports>, private ILogListener {
public:
    static constexpr size_t kMost = 100;

    struct Report {
        std::string name;
        std::string text;
    };

    ErrorReports() { LoggerCoreAdapter::AddListener(*this); }
    ~ErrorReports() { LoggerCoreAdapter::RemoveListener(*this); }

    // Adds a report, even if it is a repetition. If the same message is logged as an error afterwards, that error isn't
    // reported. Can be called from any thread.
    void Add(std::string_view name, std::string_view message);
    // Returns the reports since the last call, without anything that must not leave the device. Main thread only.
    std::vector<Report> Take();

private:
    void OnLog(std::string_view message, std::string_view stackTrace, LogType type) override;

    std::mutex m_lock;
    std::set<std::string> m_known;  // see KeyOf()
    std::vector<Report> m_new;
};

}  // namespace hc
