// Short helpers for the tests of numbers and vectors.
#pragma once

#include <string>

#include "base/Errors.h"
#include "matchcore/fixmath/Number.h"

namespace IM {

inline Number N(int value) {
    return Number::FromInt(value);
}

// Returns the message of the error that the call throws, or "none".
template <class F>
std::string ErrorOf(F call) {
    try {
        call();
    } catch (const hc::Error& error) {
        return error.what();
    }
    return "none";
}

}  // namespace IM
