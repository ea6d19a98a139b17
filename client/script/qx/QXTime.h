// Time functions for the framework's scripts.
#pragma once

#include "base/Clock.h"
#include "stage/objects/World.h"

namespace hc::QXTime {

inline float getDeltaTime() {
    return World::Instance().time().seconds();
}
// Returns Clock::Ticks(). A Lua number can't represent such a large value exactly, so scripts get it as a decimal
// string.
inline int64_t getRealTime() {
    return Clock::Ticks();
}
inline int64_t getFrameCount() {
    return static_cast<int64_t>(World::Instance().time().frame);
}

}  // namespace hc::QXTime
