// Measures a connection's latency by its heartbeats, and detects when the server falls silent. Times are those of
// Clock::Milliseconds(). Any thread may use it.
#pragma once

#include <array>
#include <cstdint>
#include <mutex>

namespace hc {

class CustomPing {
public:
    void BeginSend(int64_t now);
    // Call this when a heartbeat comes back.
    void Refresh(int64_t now);
    void Stop();

    bool CheckTimeOut(int64_t now, float seconds) const;
    // Returns whether a heartbeat has come back, or the first one was sent, at this time or later.
    bool HasReceivedSince(int64_t time) const;
    int m_avgLatency() const;
    // Returns the median latency of the last five heartbeats, so that a single late one doesn't change it. 0 before the
    // first has come back.
    int medianLatency() const;
    bool started() const;

private:
    mutable std::mutex m_lock;
    bool m_started = false;
    int64_t m_startSendTime = 0;
    int64_t m_lastRecivedTime = 0;  // when a heartbeat last came back; before that, when the first one was sent
    std::array<int, 5> m_lastTimes{};
    size_t m_timeIndex = 0;
    int m_average = 0;
};

}  // namespace hc
