// A thread that repeats one step, with a pause after each. Under a ManualClock there is no thread: the clock runs the
// steps as it moves, in the same order in every run. A step must therefore never wait for another thread.
//
// Declare it as the last member, so that it stops before the members that its step uses are destroyed.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "base/Clock.h"

namespace hc {

class StepThread {
public:
    StepThread() = default;
    ~StepThread() { Stop(); }
    StepThread(const StepThread&) = delete;
    StepThread& operator=(const StepThread&) = delete;

    // Runs `step` repeatedly, with `pause` after each run. Stops an earlier job first. An exception that leaves a step
    // is logged with `name`, and the next step follows as usual.
    void Start(std::string name, Clock::Duration pause, std::function<void()> step);
    // Runs `work` once, in the background.
    void StartOnce(std::string name, std::function<void()> work);
    // Ends the job. Waits for a step that is running, unless that step itself calls this.
    void Stop();
    // Ends the current pause, so that the next step runs now. Any thread may call this.
    void Wake();

    bool isRunning() const;

private:
    friend class ManualClock;
    struct Job;

    void Begin(std::shared_ptr<Job> job);
    static std::optional<Clock::Duration> NextManualStep();
    static void TakeManualStep();

    std::shared_ptr<Job> m_job;
};

}  // namespace hc
