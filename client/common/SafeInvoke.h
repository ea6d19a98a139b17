// Calling a single callback that may not be set. An Event needs no such care.
#pragma once

#include <functional>
#include <utility>

namespace hc {

// Without a callback, the default of its result.
template <class Result, class... Parameters, class... Args>
Result SafeInvoke(const std::function<Result(Parameters...)>& callback, Args&&... arguments) {
    return callback ? callback(std::forward<Args>(arguments)...) : Result();
}

}  // namespace hc
