// A repeating timer for views and sounds. Its owner advances it with Update. When an interval ends in the middle of a
// frame, the rest of that frame isn't added to the next interval.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

namespace hc::GameUtils {

class Timer4View {
public:
    using OnTimer = std::function<void()>;
    static constexpr int32_t kEndless = -1;

    Timer4View(float interval, OnTimer onTimer, int32_t loopTime = kEndless)
        : m_timer(interval), m_onTimer(std::move(onTimer)), m_loopTime(loopTime) {}

    void Update(float seconds) {
        if (stop) return;
        m_counter += seconds;
        if (m_counter <= m_timer) return;
        m_counter = 0;
        if (m_onTimer) m_onTimer();
        if (m_loopTime != kEndless && ++_loop >= m_loopTime) stop = true;
    }
    // Neither Reset nor SetTimer clears `stop`.
    void Reset() {
        m_counter = 0;
        _loop = 0;
    }
    void SetTimer(float interval) {
        Reset();
        m_timer = interval;
    }

    float time() const { return m_timer; }
    float Remaining() const { return m_timer - m_counter; }
    void set_m_Counter(float seconds) { m_counter = seconds; }
    void set_Loop(int32_t firings) { _loop = firings; }

    bool stop = false;  // set after the last call of the callback, or by the owner

private:
    float m_timer;
    float m_counter = 0;
    OnTimer m_onTimer;
    int32_t m_loopTime;
    int32_t _loop = 0;
};

}  // namespace hc::GameUtils
