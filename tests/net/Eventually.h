// Waits for a condition that other threads make true. The limit is so long that only a fault reaches it, even on a busy
// machine.
#pragma once

#include <chrono>
#include <functional>
#include <thread>

namespace hc {

inline bool Eventually(const std::function<bool()>& condition) {
    using namespace std::chrono_literals;
    const auto end = std::chrono::steady_clock::now() + 60s;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(1ms);
    }
    return true;
}

}  // namespace hc
