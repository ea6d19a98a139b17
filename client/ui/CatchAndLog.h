// Runs a step, and logs any exception instead of passing it on. So a caller continues if a screen fails to open.
#pragma once

#include "base/Debug.h"

namespace hc {

// Returns the step's result or, after an exception, a default value such as nullptr.
template <class Step>
auto CatchAndLog(Step&& step) -> decltype(step()) {
    try {
        return step();
    } catch (const std::exception& exception) {
        Debug::LogException(exception);
        return decltype(step())();
    }
}

}  // namespace hc
