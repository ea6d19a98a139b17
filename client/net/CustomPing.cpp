/*
 * Keeps the times of the last heartbeat sent and the last one received, and a ring of five
 * latencies, all under one lock. The queries work from this state alone.
 */
#include "client/net/CustomPing.h"

#include <algorithm>

namespace hc {
namespace {

constexpr int64_t MAX_LATENCY = 999;

}  // namespace

void CustomPing::BeginSend(int64_t now) {
    const std::lock_guard lock(m_lock);
    // Only the first send sets this. If later ones did too, a silent server might never time out.
    if (!m_started) m_lastRecivedTime = now;
    m_startSendTime = now;
    m_started = true;
}

void CustomPing::Refresh(int64_t now) {
    const std::lock_guard lock(m_lock);
    if (!m_started) return;
    m_lastRecivedTime = now;
    m_lastTimes[m_timeIndex] = static_cast<int>(std::min(now - m_startSendTime, MAX_LATENCY));
    m_timeIndex = (m_timeIndex + 1) % m_lastTimes.size();

    int sum = 0;
    int count = 0;
    for (const int time : m_lastTimes) {
        sum += time;
        count += time > 0;
    }
    // Rounds up: 20 and 21 give (41 + 1) / 2 = 21. Zeros don't count, and without other values the
    // result is 1.
    m_average = count == 0 ? 1 : (sum + count - 1) / count;
}

void CustomPing::Stop() {
    const std::lock_guard lock(m_lock);
    m_started = false;
}

bool CustomPing::CheckTimeOut(int64_t now, float seconds) const {
    const std::lock_guard lock(m_lock);
    return m_started && static_cast<float>(now - m_lastRecivedTime) > seconds * 1000;
}

bool CustomPing::HasReceivedSince(int64_t time) const {
    const std::lock_guard lock(m_lock);
    return m_started && m_lastRecivedTime >= time;
}

int CustomPing::m_avgLatency() const {
    const std::lock_guard lock(m_lock);
    return m_average;
}

int CustomPing::medianLatency() const {
    const std::lock_guard lock(m_lock);
    std::array<int, 5> times = m_lastTimes;
    std::ranges::sort(times);
    const auto first = std::ranges::upper_bound(times, 0);  // skips zeros: slots without a measurement yet
    // Takes the lower middle of an even number: 0, 20, 30, 40, 90 gives index (4 - 1) / 2 = 1
    // after the zero, so 30.
    return first == times.end() ? 0 : first[(times.end() - first - 1) / 2];
}

bool CustomPing::started() const {
    const std::lock_guard lock(m_lock);
    return m_started;
}

}  // namespace hc
