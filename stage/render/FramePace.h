// When the next frame may begin, in the ticks of any clock. Frames come at an even pace. One that comes early, because a
// finger can't wait, is one more: the next comes when it would have come anyway.
#pragma once

#include <algorithm>
#include <cstdint>
#include <utility>

namespace hc {

class FramePace {
public:
    // A frame is done.
    uint64_t NextFrame(uint64_t now, uint64_t length) {
        // A late frame doesn't make the next ones hurry.
        if (!std::exchange(m_isExtra, false)) m_next = std::max(m_next + length, now);
        return m_next;
    }
    void BeginEarly() { m_isExtra = true; }

private:
    uint64_t m_next = 0;
    bool m_isExtra = false;
};

}  // namespace hc
