// Settings of a session's MessageEngine, mainly how eagerly it sends. Times are in milliseconds. A negative value, or a
// window of 0, leaves the engine's setting unchanged. Nothing uses HeartbeatTimeout, ConnectTimeout and KeepAliveTime.
#pragma once

#include <cstdint>

namespace KcpLink {

struct SessionConfigure {
    int32_t NoDelay = 0;   // 1 or more: resends sooner, and with less back-off
    int32_t Interval = 0;  // time between two flushes
    int32_t Resend = 0;    // resends a segment once this many later ones have arrived; 0: only after its time-out
    int32_t NC = 0;        // 1 or more: switches congestion control off
    uint32_t HeartbeatTimeout = 0;
    uint32_t ConnectTimeout = 0;
    int32_t SndWindow = 0;  // size of the send window in segments; RcvWindow is that of the receive window
    int32_t RcvWindow = 0;
    uint32_t KeepAliveTime = 0;

    static const SessionConfigure Default, Normal, Fast;
};

inline constexpr SessionConfigure SessionConfigure::Default = {0, 10, 0, 0, 64000, 12000, 128, 128, 24000};
inline constexpr SessionConfigure SessionConfigure::Normal = {0, 10, 0, 1, 32000, 8000, 128, 128, 12000};
inline constexpr SessionConfigure SessionConfigure::Fast = {1, 10, 2, 1, 16000, 5000, 128, 128, 8000};

}  // namespace KcpLink
