// The newest lines of the log, as the console keeps them. They arrive from any thread in a cache, and join the list
// when the main thread collects them: so the list stands still while it is drawn, and nobody waits for the drawing.
#pragma once

#include <array>
#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "client/debug/log/LoggerCoreAdapter.h"

namespace hc {

class LogList {
public:
    struct Log {
        LogType type;
        std::string log;
        std::string stackTrace;
        uint64_t number = 0;  // counts all that ever joined, from 1
    };

    // One more than that is kept.
    explicit LogList(size_t capacity) : maxCount(capacity) {}

    // --- any thread
    void Add(LogType type, std::string line, std::string_view stackTrace);
    void SupplementLast(std::string_view stackTrace);

    // --- main thread
    void Collect();
    void Clear();
    const std::deque<Log>& logs() const { return m_logs; }
    int CountOf(LogType type) const { return logCount[static_cast<size_t>(type)]; }

    // A filter that begins with "~" shuts out what contains its rest. Of the others, if there are any, one must be
    // contained. Errors always pass.
    static bool Passes(const Log& entry, const std::vector<std::string>& filters);

private:
    const size_t maxCount;
    std::deque<Log> m_logs;
    std::array<int, 5> logCount{};
    uint64_t m_joined = 0;

    std::mutex m_lock;  // of the two below
    std::deque<Log> cache;
    std::string m_lateTrace;  // for an entry that has left the cache already
};

}  // namespace hc
