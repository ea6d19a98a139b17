// Computes when the next frame may begin, in the ticks of any clock, so that frames come at an even pace. A frame that
// comes early, because the player has pressed something, is an extra one: the next frame comes when it would have come
// anyway.
#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>

namespace hc {

class FramePace {
public:
    // Returns the time at which the next frame may begin. Call this once after each frame. `length` is the time from
    // the beginning of a frame to that of the next.
    uint64_t NextFrame(uint64_t now, uint64_t length) {
        // After a late frame, the next ones don't hurry to catch up.
        if (!std::exchange(m_isExtra, false)) m_next = std::max(m_next + length, now);
        return m_next;
    }
    // Marks the next frame as an extra one, which begins now.
    void BeginEarly() { m_isExtra = true; }

private:
    uint64_t m_next = 0;
    bool m_isExtra = false;
};

}  // namespace hc
