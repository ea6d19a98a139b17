// Calls a callback if it is set. Event needs no such function, since it may be raised without any listener.
#pragma once

#include <functional>
#include <utility>

namespace hc {

// Returns the callback's result, or a default-constructed one if the callback isn't set.
template <class Result, class... Parameters, class... Args>
Result SafeInvoke(const std::function<Result(Parameters...)>& callback, Args&&... arguments) {
    return callback ? callback(std::forward<Args>(arguments)...) : Result();
}

}  // namespace hc
