// Coroutines: work that is spread over frames, written as one function.
//
//     Routine Blink(Lamp& lamp) {
//         lamp.on = true;
//         co_await WaitSeconds(0.5);
//         lamp.on = false;
//     }
//
// RoutineRunner::Start runs a routine up to its first wait; then the frame loop resumes it through RoutineRunner::Step.
// A routine may wait for another one, and goes on when that has finished.
//
// Don't create temporaries that own memory inside a co_await expression, since g++ 12 destroys some of them twice: name
// them on the line above.
#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace hc {

// The moments of a frame at which routines go on.
enum class FrameMoment { Update, EndOfFrame };

struct FrameTime {
    double delta = 0;      // scaled seconds since the last frame
    double realDelta = 0;  // seconds since the last frame, whatever the time scale is
};

// What a routine waits for. Use the functions below to create one.
class Wait {
public:
    FrameMoment moment = FrameMoment::Update;
    double seconds = 0;
    bool isRealTime = false;
    std::function<bool()> until;  // ends the wait when it returns true; called once a frame
};

Wait NextFrame();
Wait EndOfFrame();
Wait WaitSeconds(double seconds);      // scaled: stands still while the time scale is 0
Wait WaitRealSeconds(double seconds);  // unscaled
Wait WaitUntil(std::function<bool()> condition);

class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine() {
        if (m_handle) m_handle.destroy();
    }

private:
    friend class RoutineRunner;
    friend struct RoutineTask;
    explicit Routine(Handle handle) : m_handle(handle) {}

    Handle m_handle;
};

// A started routine, and on top of it in `stack` the routines that it waits for.
struct RoutineTask {
    std::vector<Routine> stack;
    Wait wait;
    std::string name;             // for the log
    const void* owner = nullptr;  // for StopAll(owner)
    std::function<void(const RoutineTask&, const std::exception&)> onError;
    bool isRunning = false;
    bool isStopped = false;
    bool isOfThisFrame = false;  // started before this frame's Step(Update), which must skip it

    bool done() const { return isStopped || stack.empty(); }
    void Run();
    // Counts `time` towards the wait, and returns whether the wait is over.
    bool AdvanceWait(const FrameTime& time);
    void Fail(const std::exception& exception);
};

struct Routine::promise_type {
    RoutineTask* task = nullptr;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    std::suspend_always await_transform(Wait wait) {
        task->wait = std::move(wait);
        return {};
    }

    struct InnerRoutine {
        bool await_ready() noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) noexcept {}
        void await_resume() {}
    };
    // The task runs the inner routine next, without a frame in between.
    InnerRoutine await_transform(Routine inner);
};

// A handle to a started routine. Destroying the handle doesn't stop the routine.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RoutineTask> task) : m_task(std::move(task)) {}

    // Stops the routine. One that stops itself still runs to its next wait.
    void Stop();
    bool done() const;

private:
    std::weak_ptr<RoutineTask> m_task;
};

class RoutineRunner {
public:
    // Called for each exception that leaves a routine. That routine has ended, and so have those that were waiting for
    // it; all others go on. By default the exception is logged with the routine's name.
    std::function<void(const RoutineTask&, const std::exception&)> onError;

    RoutineHandle Start(Routine routine, std::string name = {}, const void* owner = nullptr);
    // Call this first in a frame. The next Step(Update) then doesn't resume the routines that have started in between,
    // since they have already run in this frame.
    void BeginFrame() { m_isBeforeStep = true; }
    // Resumes, in order of starting, all routines that wait for this moment and whose wait is over.
    void Step(FrameMoment moment, const FrameTime& time);
    void StopAll();
    void StopAll(const void* owner);
    bool empty() const { return m_tasks.empty(); }

private:
    bool m_isBeforeStep = false;
    std::vector<std::shared_ptr<RoutineTask>> m_tasks;
};

}  // namespace hc
