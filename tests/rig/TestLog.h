// Keeps the whole log of a test client, from any thread. An error fails the test, unless the test has said beforehand
// that it will come; and one that was announced and never came fails it, too.
#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "base/Debug.h"

namespace hc {

class TestLog : private ILogger {
public:
    explicit TestLog(bool prints);
    ~TestLog() override;

    // From now on, errors with these words in them are in order. The first wants at least one.
    void ExpectError(std::string words);
    void AllowError(std::string words);

    // The lines of any kind that have these words in them, in order.
    std::vector<std::string> LinesWith(std::string_view words) const;
    size_t Count(std::string_view words) const { return LinesWith(words).size(); }
    void Clear();
    // Called in the midst of whatever logs: a test sees things half done.
    std::function<void(std::string_view line)> onLine;

    // A fault that comes in every frame shall not run on to the test's end.
    void ThrowIfFlooded() const;

private:
    struct Announced {
        std::string words;
        bool isAwaited;
    };

    bool enabled() const override { return true; }
    void Log(std::string_view message) override { Keep("", message); }
    void LogWarning(std::string_view message) override { Keep("Warning: ", message); }
    void LogError(std::string_view message) override;
    void Keep(std::string_view kind, std::string_view message);

    const bool m_prints;
    mutable std::mutex m_lock;
    std::vector<std::string> m_lines;
    std::vector<Announced> m_announced;
    int m_surprises = 0;
};

}  // namespace hc
