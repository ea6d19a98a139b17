// A record that every ball has for its presentation. No code reads it at present.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace hc {

struct MiddleAnimation {
    bool onPlaying = false;
    bool onStop = false;
    IM::Number diffTime = IM::Number::Parts(0, 800);
};

}  // namespace hc
