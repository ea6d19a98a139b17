// The only source of time. It is the machine's clock, unless a ManualClock exists: then time moves only when a test
// says so, and the clock also runs the steps of every StepThread. May be read from any thread.
#pragma once

#include <chrono>
#include <cstdint>

namespace hc {

class Clock {
public:
    using Duration = std::chrono::nanoseconds;
    using Date = std::chrono::system_clock::time_point;

    // Since the program started, also while the device slept; never goes back, whatever date is set.
    static Duration Now();
    static double Seconds() { return std::chrono::duration<double>(Now()).count(); }
    static int64_t Milliseconds() { return std::chrono::duration_cast<std::chrono::milliseconds>(Now()).count(); }

    // What the calendar on the wall says.
    static Date SystemTime();
    static int64_t UnixSeconds();
    // How many seconds the device's zone is ahead of UTC at that moment.
    static int32_t ZoneOffset(int64_t unixSeconds);
    // The device's local time in steps of 100 ns since the year 1, as servers and scripts count it.
    static int64_t Ticks();
    static constexpr int64_t kTicksPerSecond = 10'000'000;
    static constexpr int64_t kTicksAtUnixEpoch = 621'355'968'000'000'000;

    static bool isManual();
};

// While one lives, it is the time. Make it before, and end it after, everything that repeats steps.
class ManualClock {
public:
    static constexpr int64_t kUsualStart = 1'811'851'200;  // a noon in June 2027

    explicit ManualClock(int64_t unixSeconds = kUsualStart);
    ~ManualClock();
    ManualClock(const ManualClock&) = delete;
    ManualClock& operator=(const ManualClock&) = delete;

    // Every step that falls due on the way is taken at its own moment; of two at one moment, the older thread's first.
    void Advance(Clock::Duration time);
    void Advance(double seconds);
    // As a device that slept: no step is taken on the way, and each that fell due is taken once afterwards.
    void Skip(Clock::Duration time);
    // As somebody who sets another date: only the calendar changes.
    void SetDateForward(Clock::Duration time);
};

}  // namespace hc
