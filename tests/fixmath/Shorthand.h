// What the tests of numbers and vectors write in short.
#pragma once

#include <string>

#include "base/Errors.h"
#include "matchcore/fixmath/Number.h"

namespace IM {

inline Number N(int value) {
    return Number::FromInt(value);
}

// The message with which a call fails, or "none".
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
