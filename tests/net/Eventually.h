// Waits for what other threads do. It is so patient that only a fault runs it out, however busy the machine is.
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
