// Time functions for the framework's scripts.
#pragma once

#include "base/Clock.h"
#include "stage/objects/World.h"

namespace hc::QXTime {

inline float getDeltaTime() {
    return World::Instance().time().seconds();
}
// Returns Clock::Ticks(). That is too large for a Lua number, so scripts get it as a decimal text.
inline int64_t getRealTime() {
    return Clock::Ticks();
}
inline int64_t getFrameCount() {
    return static_cast<int64_t>(World::Instance().time().frame);
}

}  // namespace hc::QXTime
