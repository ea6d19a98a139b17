// The clocks, as the framework's scripts ask for them.
#pragma once

#include "base/Clock.h"
#include "stage/objects/World.h"

namespace hc::QXTime {

inline float getDeltaTime() {
    return World::Instance().time().seconds();
}
// Too large for a script's number: scripts get it as a decimal text.
inline int64_t getRealTime() {
    return Clock::Ticks();
}
inline int64_t getFrameCount() {
    return static_cast<int64_t>(World::Instance().time().frame);
}

}  // namespace hc::QXTime
