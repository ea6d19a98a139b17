/*
 * Puts one process-wide logger in front of the program's own. A line enters through one of the
 * ILogger overrides, and Tell splits off the stack trace, serves the listeners under the lock and
 * decides whether the next logger wants the line. The override then forwards the original, unsplit
 * text after the lock is released.
 */
#include "client/common/LoggerCoreAdapter.h"

#include <algorithm>

namespace hc {

LoggerCoreAdapter& LoggerCoreAdapter::Get() {
    static LoggerCoreAdapter adapter;
    return adapter;
}

void LoggerCoreAdapter::Install(bool wantsAll) {
    // Without this, a second Install would record the adapter as its own next logger, and a
    // forwarded line would call itself endlessly.
    Uninstall();
    LoggerCoreAdapter& adapter = Get();
    {
        const std::lock_guard guard(adapter.m_lock);
        adapter.m_next = Debug::logger();
        adapter.m_nextWantsAll = adapter.m_next && adapter.m_next->enabled();
        adapter.m_wantsAll = wantsAll;
    }
    Debug::set_logger(&adapter);
}

void LoggerCoreAdapter::Uninstall() {
    LoggerCoreAdapter& adapter = Get();
    if (Debug::logger() == &adapter) Debug::set_logger(adapter.m_next);
}

void LoggerCoreAdapter::AddListener(ILogListener& listener) {
    const std::lock_guard guard(Get().m_lock);
    Get().m_listeners.push_back(&listener);
}

void LoggerCoreAdapter::RemoveListener(ILogListener& listener) {
    const std::lock_guard guard(Get().m_lock);
    std::erase(Get().m_listeners, &listener);
}

void LoggerCoreAdapter::Log(std::string_view message) {
    if (ILogger* const next = Tell(message, LogType::Log)) next->Log(message);
}

void LoggerCoreAdapter::LogWarning(std::string_view message) {
    if (ILogger* const next = Tell(message, LogType::Warning)) next->LogWarning(message);
}

void LoggerCoreAdapter::LogError(std::string_view message) {
    if (ILogger* const next = Tell(message, LogType::Error)) next->LogError(message);
}

void LoggerCoreAdapter::LogException(const std::exception& exception) {
    if (ILogger* const next = Tell(exception.what(), LogType::Exception)) next->LogException(exception);
}

ILogger* LoggerCoreAdapter::Tell(std::string_view text, LogType type) {
    // Without a trace, find returns npos, and min turns that into the text's size, so that the
    // substr calls yield the whole text and an empty trace.
    const size_t trace = std::min(text.find(kTraceback), text.size());
    std::string_view message = text.substr(0, trace);
    if (message.ends_with('\n')) message.remove_suffix(1);

    // Held during the OnLog calls, so RemoveListener waits for them. The mutex isn't recursive, so
    // a listener must not add or remove listeners from OnLog.
    const std::lock_guard guard(m_lock);
    for (ILogListener* const listener : m_listeners) listener->OnLog(message, text.substr(trace), type);
    return m_nextWantsAll || IsError(type) ? m_next : nullptr;
}

}  // namespace hc
