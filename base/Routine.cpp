#include "base/Routine.h"

#include "base/Debug.h"

namespace hc {

Wait NextFrame() {
    return {};
}

Wait EndOfFrame() {
    Wait wait;
    wait.moment = FrameMoment::EndOfFrame;
    return wait;
}

Wait WaitSeconds(double seconds) {
    Wait wait;
    wait.seconds = seconds;
    return wait;
}

Wait WaitRealSeconds(double seconds) {
    Wait wait = WaitSeconds(seconds);
    wait.isRealTime = true;
    return wait;
}

Wait WaitUntil(std::function<bool()> condition) {
    Wait wait;
    wait.until = std::move(condition);
    return wait;
}

Routine::promise_type::InnerRoutine Routine::promise_type::await_transform(Routine inner) {
    inner.m_handle.promise().task = task;
    task->stack.push_back(std::move(inner));
    return {};
}

// Resumes the innermost routine, then the outer ones, until one of them has to wait or all have ended.
void RoutineTask::Run() {
    isRunning = true;
    while (!done()) {
        const size_t depth = stack.size();
        const Routine::Handle handle = stack.back().m_handle;
        handle.resume();
        if (!handle.done()) {
            if (stack.size() > depth) continue;  // it waits for an inner routine, which begins now
            break;
        }
        const std::exception_ptr error = handle.promise().error;
        stack.pop_back();
        if (!error) continue;
        try {
            std::rethrow_exception(error);
        } catch (const std::exception& exception) {
            Fail(exception);
        }
    }
    isRunning = false;
    if (isStopped) stack.clear();
}

bool RoutineTask::AdvanceWait(const FrameTime& time) {
    if (wait.seconds > 0) {
        wait.seconds -= wait.isRealTime ? time.realDelta : time.delta;
        if (wait.seconds > 0) return false;
    }
    if (!wait.until) return true;
    try {
        return wait.until();
    } catch (const std::exception& exception) {
        Fail(exception);
        return false;
    }
}

void RoutineTask::Fail(const std::exception& exception) {
    stack.clear();
    onError(*this, exception);
}

void RoutineHandle::Stop() {
    const auto task = m_task.lock();
    if (!task) return;
    task->isStopped = true;
    if (!task->isRunning) task->stack.clear();
}

bool RoutineHandle::done() const {
    const auto task = m_task.lock();
    return !task || task->done();
}

RoutineHandle RoutineRunner::Start(Routine routine, std::string name, const void* owner) {
    auto task = std::make_shared<RoutineTask>();
    task->name = std::move(name);
    task->owner = owner;
    task->isOfThisFrame = m_isBeforeStep;
    task->onError = [this](const RoutineTask& failed, const std::exception& exception) {
        if (onError) {
            onError(failed, exception);
        } else {
            Debug::LogErrorFormat("Routine {0}: {1}", failed.name, exception.what());
        }
    };
    routine.m_handle.promise().task = task.get();
    task->stack.push_back(std::move(routine));
    m_tasks.push_back(task);
    task->Run();
    return RoutineHandle(task);
}

void RoutineRunner::Step(FrameMoment moment, const FrameTime& time) {
    if (moment == FrameMoment::Update) m_isBeforeStep = false;
    const size_t count = m_tasks.size();  // routines that start during this step wait for the next one
    for (size_t i = 0; i < count; ++i) {
        const std::shared_ptr<RoutineTask> task = m_tasks[i];
        if (moment == FrameMoment::Update && std::exchange(task->isOfThisFrame, false)) continue;
        if (task->done() || task->isRunning || task->wait.moment != moment) continue;
        if (task->AdvanceWait(time)) task->Run();
    }
    std::erase_if(m_tasks, [](const auto& task) { return task->done() && !task->isRunning; });
}

void RoutineRunner::StopAll() {
    const std::vector<std::shared_ptr<RoutineTask>> now = m_tasks;
    for (const auto& task : now) RoutineHandle(task).Stop();
}

void RoutineRunner::StopAll(const void* owner) {
    const std::vector<std::shared_ptr<RoutineTask>> now = m_tasks;
    for (const auto& task : now) {
        if (task->owner == owner) RoutineHandle(task).Stop();
    }
}

}  // namespace hc
