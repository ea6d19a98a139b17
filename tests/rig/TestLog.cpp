/*
 * Takes over the log of the client for as long as it lives, and compares each error with the
 * announced words. The destructor first stops listening, and then reports the expected errors that
 * never came. One lock guards the lines, the announcements and the count of surprises, because
 * several threads may log.
 */
#include "tests/rig/TestLog.h"

#include <gtest/gtest.h>

#include <iostream>

#include "base/Errors.h"

namespace hc {

namespace {
constexpr int kFlood = 20;
}

TestLog::TestLog(bool prints) : m_prints(prints) {
    AllowError("on block event missed!");  // logged if a collision or a whistle interrupts an interception
    Debug::set_logger(this);
}

TestLog::~TestLog() {
    Debug::set_logger(nullptr);
    for (const Announced& error : m_announced) {
        if (error.isAwaited) ADD_FAILURE() << "This expected error was never logged: " << error.words;
    }
}

void TestLog::ExpectError(std::string words) {
    const std::lock_guard guard(m_lock);
    m_announced.push_back({std::move(words), true});
}

void TestLog::AllowError(std::string words) {
    const std::lock_guard guard(m_lock);
    m_announced.push_back({std::move(words), false});
}

std::vector<std::string> TestLog::LinesWith(std::string_view words) const {
    const std::lock_guard guard(m_lock);
    std::vector<std::string> found;
    for (const std::string& line : m_lines) {
        if (line.find(words) != line.npos) found.push_back(line);
    }
    return found;
}

void TestLog::Clear() {
    const std::lock_guard guard(m_lock);
    m_lines.clear();
}

void TestLog::ThrowIfFlooded() const {
    const std::lock_guard guard(m_lock);
    if (m_surprises >= kFlood) throw Error("Too many errors in the log.");
}

void TestLog::LogError(std::string_view message) {
    // Keep() takes the same lock, so it must return before the guard below is made.
    Keep("Error: ", message);
    const std::lock_guard guard(m_lock);
    bool isInOrder = false;
    // Doesn't stop at the first match, because one message can fulfil several announcements.
    for (Announced& error : m_announced) {
        if (message.find(error.words) == message.npos) continue;
        error.isAwaited = false;
        isInOrder = true;
    }
    // The first 20 surprises are reported one by one. From the 20th on, ThrowIfFlooded() throws.
    if (!isInOrder && ++m_surprises <= kFlood) ADD_FAILURE() << "Unexpected error in the log: " << message;
}

void TestLog::Keep(std::string_view kind, std::string_view message) {
    // Called without the lock, so it may use LinesWith(), which doesn't find this line yet.
    if (onLine) onLine(message);
    const std::lock_guard guard(m_lock);
    m_lines.push_back(Format("{0}{1}", kind, message));
    if (m_prints) std::cout << "         | " << m_lines.back() << '\n';
}

}  // namespace hc
