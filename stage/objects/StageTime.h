// The time of a frame, which doesn't change while the frame runs. Only OnFixedStep receives a different time: that of
// its step.
//
// Which clock should a wait use?
//
//     scaled      for what is seen and heard of a match: it speeds up, slows down and pauses with the match
//     real        for the response of a server or a person, and for everything outside the match
//     base/Clock  for what continues elsewhere while this program is interrupted, such as a server's countdown
//
// On the scaled and the real clock, a frame never counts for more than World::longestDelta real seconds. If a phone
// call, for example, interrupts the program for longer, nothing can be received, shown or touched meanwhile, so no wait
// may time out.
#pragma once

#include <cstdint>

#include "base/Routine.h"

namespace hc {

// Adds the time since the program started to FrameTime, which has `delta` and `realDelta`: the scaled and the real
// seconds since the last frame.
struct StageTime : FrameTime {
    double now = 0;  // scaled seconds since the program started
    double realNow = 0;
    uint64_t frame = 0;

    float seconds() const { return static_cast<float>(delta); }
    float realSeconds() const { return static_cast<float>(realDelta); }
};

}  // namespace hc
