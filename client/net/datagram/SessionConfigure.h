// How eagerly a session's message engine sends. Times are milliseconds. A tuning value outside its range leaves the
// engine as it is; the three time-outs are carried, and nothing acts on them.
#pragma once

#include <cstdint>

namespace KcpLink {

struct SessionConfigure {
    int32_t NoDelay = 0;   // from 1: sends again sooner, and backs off less
    int32_t Interval = 0;  // between two flushes
    int32_t Resend = 0;    // a segment goes again once so many later ones have arrived; 0: only after its time-out
    int32_t NC = 0;        // from 1: takes no loss as a sign of congestion
    uint32_t HeartbeatTimeout = 0;
    uint32_t ConnectTimeout = 0;
    int32_t SndWindow = 0;  // segments
    int32_t RcvWindow = 0;
    uint32_t KeepAliveTime = 0;

    static const SessionConfigure Default, Normal, Fast;
};

inline constexpr SessionConfigure SessionConfigure::Default = {0, 10, 0, 0, 64000, 12000, 128, 128, 24000};
inline constexpr SessionConfigure SessionConfigure::Normal = {0, 10, 0, 1, 32000, 8000, 128, 128, 12000};
inline constexpr SessionConfigure SessionConfigure::Fast = {1, 10, 2, 1, 16000, 5000, 128, 128, 8000};

}  // namespace KcpLink
