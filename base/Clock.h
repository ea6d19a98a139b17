// The game's source of time. It is the machine's clock, unless a ManualClock exists: then time moves only when a test
// says so, and the clock also runs the steps of every StepThread. May be read from any thread.
#pragma once

#include <chrono>
#include <cstdint>

namespace hc {

class Clock {
public:
    using Duration = std::chrono::nanoseconds;
    using Date = std::chrono::time_point<std::chrono::system_clock, Duration>;

    // Returns the time since the first call, including the time for which the device slept. A change of the device's
    // date has no effect on it.
    static Duration Now();
    static double Seconds() { return std::chrono::duration<double>(Now()).count(); }
    static int64_t Milliseconds() { return std::chrono::duration_cast<std::chrono::milliseconds>(Now()).count(); }

    // Returns the device's date and time, which its user can change.
    static Date SystemTime();
    static int64_t UnixSeconds();
    // Returns how many seconds the device's time zone is ahead of UTC at `unixSeconds`.
    static int32_t ZoneOffset(int64_t unixSeconds);
    // Returns the device's local time in units of 100 ns since the year 1, as scripts count it.
    static int64_t Ticks();
    static constexpr int64_t kTicksPerSecond = 10'000'000;
    static constexpr int64_t kTicksAtUnixEpoch = 621'355'968'000'000'000;

    static bool isManual();
};

// While a ManualClock exists, it replaces the machine's clock. Create it before the first StepThread starts, and
// destroy it after the last one has stopped.
class ManualClock {
public:
    static constexpr int64_t kUsualStart = 1'811'851'200;  // noon on a day in June 2027

    explicit ManualClock(int64_t unixSeconds = kUsualStart);
    ~ManualClock();
    ManualClock(const ManualClock&) = delete;
    ManualClock& operator=(const ManualClock&) = delete;

    // Moves the time forward, and runs each step of a StepThread at the time when it is due. If several steps are due
    // at the same time, they run in the order in which their StepThreads were started.
    void Advance(Clock::Duration time);
    void Advance(double seconds);
    // Moves the time forward as if the device had slept: no step runs meanwhile, then each overdue one runs once.
    void Skip(Clock::Duration time);
    // Sets the device's date forward, as a user might. Clock::Now() doesn't change.
    void SetDateForward(Clock::Duration time);
};

}  // namespace hc
