// The clock of all connections: milliseconds since it was first asked.
#pragma once

#include <chrono>
#include <cstdint>

namespace KcpLink::Utils {

inline int64_t TickSinceStartup64() {
    using Clock = std::chrono::steady_clock;
    static const Clock::time_point start = Clock::now();
    return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
}

// Wraps after seven weeks: compare two of them by their difference.
inline uint32_t TickSinceStartup32() {
    return static_cast<uint32_t>(TickSinceStartup64());
}

}  // namespace KcpLink::Utils
