// A clock that stands still until the test lets the server take its next pass. So a test sees each pass as it would
// happen, in no time, and with the server on its own thread.
#pragma once

#include <condition_variable>
#include <mutex>

#include "client/session/ServerClock.h"

namespace hc {

class StepClock : public ServerClock {
public:
    // Lets so much time pass, and returns when the server has made its pass and sleeps again.
    void Step(std::chrono::milliseconds time) {
        std::unique_lock guard(m_lock);
        m_changed.wait(guard, [this] { return m_isAsleep; });
        m_now += std::chrono::duration_cast<std::chrono::nanoseconds>(time).count() / 100;
        m_isAsleep = false;
        m_changed.notify_all();
        m_changed.wait(guard, [this] { return m_isAsleep; });
    }

    int64_t now() const override {
        const std::lock_guard guard(m_lock);
        return m_now;
    }
    void Sleep(std::chrono::milliseconds, std::stop_token stop) override {
        std::unique_lock guard(m_lock);
        m_isAsleep = true;
        m_changed.notify_all();
        m_changed.wait(guard, stop, [this] { return !m_isAsleep; });
    }

private:
    mutable std::mutex m_lock;
    std::condition_variable_any m_changed;
    int64_t m_now = 0;
    bool m_isAsleep = false;
};

}  // namespace hc
