// The time of one frame, fixed while it lasts. Within a fixed step it is the time of that step.
//
// Which clock does a wait run on?
//
//     scaled      what is seen and heard of a match: it races, slows down and stands with it
//     real        a server's answer, a person, and everything beside the match, whatever the match's pace
//     base/Clock  what others count on without us, such as a server's countdown
//
// For the first two a frame lasts no longer than World::longestDelta. What took more, such as a call, was nobody's
// silence: nothing could be heard, seen or touched meanwhile.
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
    float realSeconds() const { return static_cast<float>(realDelta); }
};

}  // namespace hc
