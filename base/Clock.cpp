/*
 * Answers time queries from the machine's clocks or, while a flag is set, from shared manual state
 * that ManualClock fills and moves. UnixSeconds() and Ticks() build on SystemTime(), which in
 * manual mode adds the elapsed time to the start date. Now() ignores the start date, so changing
 * the date leaves it alone.
 */
#include "base/Clock.h"

#include <atomic>
#include <ctime>

#include "base/Errors.h"
#include "base/StepThread.h"

namespace hc {

namespace {

using namespace std::chrono;

struct ManualTime {
    std::atomic<bool> isOn = false;
    std::atomic<Clock::Duration> now{};
    std::atomic<Clock::Date> start{};
} manual;

// CLOCK_BOOTTIME also counts while the device sleeps, unlike std::chrono::steady_clock.
Clock::Duration SinceBoot() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return seconds(time.tv_sec) + nanoseconds(time.tv_nsec);
}

}  // namespace

Clock::Duration Clock::Now() {
    if (manual.isOn) return manual.now;
    static const Duration start = SinceBoot();
    return SinceBoot() - start;
}

Clock::Date Clock::SystemTime() {
    return manual.isOn ? manual.start.load() + manual.now.load() : system_clock::now();
}

int64_t Clock::UnixSeconds() {
    // Rounds down, also before 1970: half a second before the epoch gives -1, not 0.
    return floor<seconds>(SystemTime().time_since_epoch()).count();
}

int32_t Clock::ZoneOffset(int64_t unixSeconds) {
    const std::time_t moment = unixSeconds;
    std::tm local{};
    return localtime_r(&moment, &local) ? static_cast<int32_t>(local.tm_gmtoff) : 0;
}

int64_t Clock::Ticks() {
    const int64_t sinceEpoch = duration_cast<nanoseconds>(SystemTime().time_since_epoch()).count() / 100;
    return kTicksAtUnixEpoch + sinceEpoch + ZoneOffset(sinceEpoch / kTicksPerSecond) * kTicksPerSecond;
}

bool Clock::isManual() {
    return manual.isOn;
}

ManualClock::ManualClock(int64_t unixSeconds) {
    if (manual.isOn) throw Error("There is a manual clock already.");
    // The flag is set last, so a thread that sees it also sees the new start and time.
    manual.now = Clock::Duration::zero();
    manual.start = Clock::Date(seconds(unixSeconds));
    manual.isOn = true;
}

ManualClock::~ManualClock() {
    manual.isOn = false;
}

void ManualClock::Advance(Clock::Duration time) {
    // The time stops at each due step before running it, so the step reads its own due time. The
    // maximum keeps an overdue step from turning time back: with 50 elapsed and a step due at 30,
    // it stays 50. A step due exactly at the end still runs.
    const Clock::Duration end = manual.now.load() + time;
    while (const std::optional<Clock::Duration> due = StepThread::NextManualStep()) {
        if (*due > end) break;
        manual.now = std::max(manual.now.load(), *due);
        StepThread::TakeManualStep();
    }
    manual.now = end;
}

void ManualClock::Advance(double time) {
    Advance(round<Clock::Duration>(duration<double>(time)));
}

void ManualClock::Skip(Clock::Duration time) {
    // Moving the time first makes the skipped steps overdue, so Advance() runs them at the new
    // time.
    manual.now = manual.now.load() + time;
    Advance(Clock::Duration::zero());
}

void ManualClock::SetDateForward(Clock::Duration time) {
    manual.start = manual.start.load() + time;
}

}  // namespace hc
