// The time of one frame, fixed while it lasts. Within a fixed step it is the time of that step.
#pragma once

#include <cstdint>

#include "base/Routine.h"

namespace hc {

// `delta` and `realDelta` come from FrameTime: scaled and real seconds since the last frame.
struct StageTime : FrameTime {
    double now = 0;  // scaled seconds since the start
    double realNow = 0;
    uint64_t frame = 0;

    float seconds() const { return static_cast<float>(delta); }
};

}  // namespace hc
