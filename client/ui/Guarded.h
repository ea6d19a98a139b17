// The fence around showing something: a screen that fails is logged, and whoever wanted it goes on.
#pragma once

#include "base/Debug.h"

namespace hc {

// What the step returns; after an exception none.
template <class Step>
auto Guarded(Step&& step) -> decltype(step()) {
    try {
        return step();
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
        return decltype(step())();
    }
}

}  // namespace hc
