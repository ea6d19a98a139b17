#include "base/Debug.h"

#include <mutex>
#include <shared_mutex>

namespace hc {

namespace {

// Each thread that writes to the logger holds this shared lock.
std::shared_mutex g_writers;

}  // namespace

void Debug::set_logger(ILogger* logger) {
    const std::unique_lock lock(g_writers);
    s_logger = logger;
    logEnabled = logger && logger->enabled();
}

void Debug::Write(const std::exception& exception) {
    const std::shared_lock lock(g_writers);
    if (ILogger* const logger = s_logger) logger->LogException(exception);
}

void Debug::Write(void (ILogger::*log)(std::string_view), std::string_view message) {
    const std::shared_lock lock(g_writers);
    if (ILogger* const logger = s_logger) (logger->*log)(message);
}

void Debug::Write(void (ILogger::*log)(std::string_view), std::string_view pattern,
                  std::initializer_list<FormatArg> args) {
    // Reuses one string for all lines of a thread, so that a busy log doesn't allocate memory.
    static thread_local std::string shared;
    std::string line = std::move(shared);
    line.clear();
    FormatArgs(line, pattern, args.begin(), args.size());
    Write(log, line);
    shared = std::move(line);
}

}  // namespace hc
