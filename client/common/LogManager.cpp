/*
 * The three plain log calls share one path: each passes its level and the matching hc::Debug
 * function to Write, which drops the line or prints it and then hands its stack trace to the
 * callback.
 */
#include "client/common/LogManager.h"

namespace IMLog {

void LogManager::Log(std::string_view message, std::string_view stackTrace) {
    Instance().Write(kAll, &hc::Debug::Log, message, stackTrace);
}

void LogManager::LogWarning(std::string_view message, std::string_view stackTrace) {
    Instance().Write(kWarnings, &hc::Debug::LogWarning, message, stackTrace);
}

void LogManager::LogError(std::string_view message, std::string_view stackTrace) {
    Instance().Write(kErrors, &hc::Debug::LogError, message, stackTrace);
}

void LogManager::Write(Level level, void (*log)(std::string_view), std::string_view message,
                       std::string_view stackTrace) {
    // Levels rise from kNothing (0) to kAll (3). With the default kErrors (1), a warning (2) stops
    // here, while an error (1) passes.
    if (logLevel < level) return;
    log(stackTrace.empty() ? std::string(message) : hc::Format("{0}\n{1}", message, stackTrace));
    if (actionLogStackTrace) actionLogStackTrace("\n" + std::string(stackTrace));
}

}  // namespace IMLog
