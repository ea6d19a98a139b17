// The time by which the in-process server lives. Tests bring a clock of their own, and take the server on step by step.
#pragma once

#include <chrono>
#include <cstdint>
#include <stop_token>

namespace hc {

class ServerClock {
public:
    virtual ~ServerClock() = default;

    virtual int64_t now() const = 0;  // in ticks of 100 ns; only differences count
    // Returns early when a stop is asked for.
    virtual void Sleep(std::chrono::milliseconds time, std::stop_token stop) = 0;

    static ServerClock& Real();
};

}  // namespace hc
