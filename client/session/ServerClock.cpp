/*
 * Reads the steady clock, which never runs backwards, and sleeps in a way that a stop request can
 * interrupt.
 */
#include "client/session/ServerClock.h"

#include <condition_variable>
#include <mutex>

namespace hc {

namespace {

class RealClock : public ServerClock {
public:
    int64_t now() const override {
        using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
        return std::chrono::duration_cast<Ticks>(std::chrono::steady_clock::now().time_since_epoch()).count();
    }
    void Sleep(std::chrono::milliseconds time, std::stop_token stop) override {
        std::mutex lock;
        std::unique_lock guard(lock);
        // Nothing notifies this condition and the predicate stays false, so only the elapsed time
        // or a stop ends the wait.
        std::condition_variable_any().wait_for(guard, stop, time, [] { return false; });
    }
};

}  // namespace

ServerClock& ServerClock::Real() {
    static RealClock clock;
    return clock;
}

}  // namespace hc
