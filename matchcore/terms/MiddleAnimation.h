// A small record that every ball carries for whoever shows it.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

struct MiddleAnimation {
    bool onPlaying = false;
    bool onStop = false;
    IM::Number diffTime = IM::Number::Parts(0, 800);
};

}  // namespace hc
