// Measures one connection by its heartbeats: how long answers take, and when the last one came. Times are milliseconds
// of the connections' clock. The threads that send, receive and watch all use it.
#pragma once

#include <array>
#include <cstdint>
#include <mutex>

namespace hc {

class CustomPing {
public:
    void BeginSend(int64_t now);
    // An answer came.
    void Refresh(int64_t now);
    void Stop();

    bool CheckTimeOut(int64_t now, float seconds) const;
    int m_avgLatency() const;
    // The middle one of the last answers: one that is late doesn't change it.
    int usualLatency() const;
    bool started() const;

private:
    mutable std::mutex m_lock;
    bool m_started = false;
    int64_t m_startSendTime = 0;
    int64_t m_lastRecivedTime = 0;  // or of the first heartbeat, while none was answered
    std::array<int, 5> m_lastTimes{};
    size_t m_timeIndex = 0;
    int m_average = 0;
};

}  // namespace hc
