// A thread that repeats one step, with a pause after each. Under a ManualClock there is no thread: the clock takes the
// steps as it moves, so a test sees the same order in every run. A step must therefore never wait for another thread.
//
// Declare it as the last member: it then ends before whatever its step uses.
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

    // Ends what it did before. The first step comes at once. An exception that leaves a step is logged with the name,
    // and the next step follows as usual.
    void Start(std::string name, Clock::Duration pause, std::function<void()> step);
    // A piece of work beside the frames: one step, and no more.
    void StartOnce(std::string name, std::function<void()> work);
    // Waits for a running step, unless that step itself is the caller. No step follows.
    void Stop();
    // Cuts the pause short. From any thread.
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
