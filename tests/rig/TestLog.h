// Records the log of a test client, from all threads. An error fails the test, unless the test has announced it. An
// expected error that doesn't come fails the test, too.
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

    // From now on, errors that contain these words don't fail the test. After ExpectError, at least one such error must
    // come.
    void ExpectError(std::string words);
    void AllowError(std::string words);

    // Returns all lines that contain these words, in order.
    std::vector<std::string> LinesWith(std::string_view words) const;
    size_t Count(std::string_view words) const { return LinesWith(words).size(); }
    void Clear();
    // Called with each line, on the thread that logs it. The client may be in the middle of a change at that moment.
    std::function<void(std::string_view line)> onLine;

    // Throws Error after too many unexpected errors. Otherwise a test with a fault in every frame would run to its end.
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
