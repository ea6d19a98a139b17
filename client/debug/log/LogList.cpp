/*
 * Gathers log lines in two stages. Add() and SupplementLast() write to a buffer under the lock;
 * Collect() moves the buffer to the list, numbers the lines and keeps a count for each type.
 * Passes() decides separately which lines the filters let through.
 */
#include "client/debug/log/LogList.h"

#include <utility>

namespace hc {

void LogList::Add(LogType type, std::string line, std::string_view stackTrace) {
    // For a trace of line breaks alone, find_last_not_of() returns npos, and npos + 1 wraps to 0,
    // so nothing remains.
    stackTrace = stackTrace.substr(0, stackTrace.find_last_not_of("\r\n") + 1);
    const std::lock_guard guard(m_lock);
    if (cache.size() > maxCount) cache.pop_front();
    cache.push_back({type, std::move(line), std::string(stackTrace)});
}

void LogList::SupplementLast(std::string_view stackTrace) {
    const std::lock_guard guard(m_lock);
    (cache.empty() ? m_lateTrace : cache.back().stackTrace) += stackTrace;
}

void LogList::Collect() {
    const std::lock_guard guard(m_lock);
    // Must come before the loop, while the line to which the late trace belongs is still the last
    // of the list.
    if (!m_logs.empty()) m_logs.back().stackTrace += m_lateTrace;
    m_lateTrace.clear();
    for (Log& entry : cache) {
        for (; m_logs.size() > maxCount; m_logs.pop_front()) --logCount[static_cast<size_t>(m_logs.front().type)];
        ++logCount[static_cast<size_t>(entry.type)];
        entry.number = ++m_lastNumber;
        m_logs.push_back(std::move(entry));
    }
    cache.clear();
}

void LogList::Clear() {
    const std::lock_guard guard(m_lock);
    cache.clear();
    m_logs.clear();
    logCount = {};
}

bool LogList::Passes(const Log& entry, const std::vector<std::string>& filters) {
    if (IsError(entry.type)) return true;
    const auto contains = [&](std::string_view text) { return !text.empty() && entry.log.find(text) != text.npos; };
    bool hasInclusion = false;
    bool isIncluded = false;
    for (const std::string_view filter : filters) {
        if (filter.starts_with('~')) {
            // Excludes at once, whatever has matched before: with the filters "net" and "~ping",
            // the line "net ping" fails.
            if (contains(filter.substr(1))) return false;
        } else if (!filter.empty()) {
            hasInclusion = true;
            isIncluded = isIncluded || contains(filter);
        }
    }
    return !hasInclusion || isIncluded;
}

}  // namespace hc
