// The game's clock: the server's time, in seconds since 1970. Each heartbeat from the server sets it, on the thread
// that receives messages. Each frame advances it.
#pragma once

#include <cstdint>
#include <mutex>

#include "base/Singleton.h"

namespace hc {

class ServerTime : public Singleton<ServerTime> {
public:
    int64_t mTime() const {
        const std::lock_guard guard(m_lock);
        return static_cast<int64_t>(_Time);
    }
    void set_mTime(int64_t seconds) {
        const std::lock_guard guard(m_lock);
        _Time = static_cast<double>(seconds);
        m_hasInit = true;
    }
    // Returns whether a server has set the time.
    bool mTimeHasInit() const {
        const std::lock_guard guard(m_lock);
        return m_hasInit;
    }
    void Advance(double seconds) {
        const std::lock_guard guard(m_lock);
        _Time += seconds;
    }

private:
    mutable std::mutex m_lock;
    double _Time = 0;
    bool m_hasInit = false;
};

}  // namespace hc
