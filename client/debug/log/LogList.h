// The newest lines of the log, for the console. Any thread may add a line to a buffer, from which the main thread moves
// it to the list. So the list doesn't change while it is drawn, and no thread waits for the drawing.
#pragma once

#include <array>
#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "client/common/LoggerCoreAdapter.h"

namespace hc {

class LogList {
public:
    struct Log {
        LogType type;
        std::string log;
        std::string stackTrace;
        uint64_t number = 0;  // serial number, from 1; Clear() doesn't restart it
    };

    // Keeps up to `capacity` + 1 lines.
    explicit LogList(size_t capacity) : maxCount(capacity) {}

    // --- any thread
    void Add(LogType type, std::string line, std::string_view stackTrace);
    void SupplementLast(std::string_view stackTrace);

    // --- main thread
    void Collect();
    void Clear();
    const std::deque<Log>& logs() const { return m_logs; }
    int CountOf(LogType type) const { return logCount[static_cast<size_t>(type)]; }

    // Returns whether the filters let a line pass. A filter that begins with "~" excludes lines that contain the rest
    // of it. If there are other filters, a line must contain at least one of them. Errors always pass.
    static bool Passes(const Log& entry, const std::vector<std::string>& filters);

private:
    const size_t maxCount;
    std::deque<Log> m_logs;
    std::array<int, 5> logCount{};
    uint64_t m_lastNumber = 0;

    std::mutex m_lock;        // guards the two members below
    std::deque<Log> cache;    // buffer of new lines, which Collect() moves to m_logs
    std::string m_lateTrace;  // stack trace that arrived after its line had been moved to m_logs
};

}  // namespace hc
