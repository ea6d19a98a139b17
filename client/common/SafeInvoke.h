// Calls a callback that may not be set. An Event needs no such help.
#pragma once

#include <functional>
#include <utility>

namespace hc {

// Returns a default value if there is no callback.
template <class Result, class... Parameters, class... Args>
Result SafeInvoke(const std::function<Result(Parameters...)>& callback, Args&&... arguments) {
    return callback ? callback(std::forward<Args>(arguments)...) : Result();
}

}  // namespace hc
