/*
 * Keeps three lists of timers, which differ only in their clock (frames, scaled seconds or real
 * seconds), and a list of callbacks for every frame. Update advances the frame count, runs the due
 * timers of each list in turn and then the per-frame callbacks. Removing a timer only marks it,
 * and RunDue erases it at its next pass, so a callback may remove timers while their list is being
 * walked. Coroutines run apart from this, on a component of their own.
 */
#include "client/common/Scheduler.h"

#include <algorithm>

#include "base/Debug.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

// The component on which the scheduler's routines run.
class SchedulerRoutines : public Component {};

void Run(const Scheduler::Callback& callback) {
    try {
        if (callback.run) callback.run();
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("A scheduled call failed: {0}", exception.what());
    }
}

}  // namespace

void Scheduler::Update() {
    const StageTime& time = World::Instance().time();
    // The count rises before the check, so a timer added with frame 2 at count 10 is due at 12 and
    // runs in the second Update from then.
    RunDue(_frameDelegates, ++_curFrame);
    RunDue(_timeSchedulers, time.now);
    RunDue(_unscaleTimeSchedulers, time.realNow);
    // Iterates by index, and keeps the current callback alive with a shared pointer, since callbacks may add and remove
    // others.
    for (size_t i = 0; i < _updateScheduler.size(); ++i) {
        const std::shared_ptr<Callback> updater = _updateScheduler[i];
        Run(*updater);
    }
}

void Scheduler::RunDue(Timers& timers, double now) {
    for (size_t i = 0; i < timers.size();) {
        const std::shared_ptr<Timer> timer = timers[i];
        // The wait starts at the first Update that sees the timer, not when it was added: a period
        // of 2 first seen at 100.5 is due at 102.5. A period of 0 is due at once.
        if (!timer->hasDueTime) timer->due = now + timer->period;
        timer->hasDueTime = true;

        bool stays = !timer->destroyed;
        if (stays && timer->due <= now) {
            // Runs at most once per pass. With period 1, due 10 and now 13.5, this pass and the
            // next three each run it if time barely moves, and then it waits for 14.
            Run(timer->callback);
            // Adds only one period, so that a timer that has fallen behind catches up frame by frame.
            timer->due += timer->period;
            // A looping timer without a function is dropped too, since it would never do anything.
            stays = timer->IsLoop && timer->callback.run;
        }
        if (stays) {
            ++i;
        } else {
            // Erases by pointer instead of by index, because the callback may have changed the
            // list, for example through ClearAll. `i` stays, as the next timer has moved into this
            // place.
            std::erase(timers, timer);
        }
    }
}

Scheduler::Timer& Scheduler::Add(Timers& timers, double period, bool loop, Callback callback) {
    return *timers.emplace_back(
        std::make_shared<Timer>(Timer{.period = period, .IsLoop = loop, .callback = std::move(callback)}));
}

void Scheduler::MarkFirstDestroyed(const Timers& timers, const Callback& callback) {
    // Skips timers that are already marked as destroyed, so that a second call marks the next timer with this callback.
    const auto first = std::ranges::find_if(
        timers, [&](const auto& timer) { return !timer->destroyed && timer->callback == callback; });
    if (first != timers.end()) (*first)->destroyed = true;
}

void Scheduler::AddFrame(uint32_t frame, bool loop, Callback callback) {
    Timer& timer = Add(_frameDelegates, frame, loop, std::move(callback));
    // The current frame is known here, so the due frame is fixed at once, and RunDue won't set it
    // again.
    timer.due = _curFrame + timer.period;
    timer.hasDueTime = true;
}

void Scheduler::RemoveFrame(const Callback& callback) {
    MarkFirstDestroyed(_frameDelegates, callback);
}

void Scheduler::AddTimer(float time, bool loop, Callback callback) {
    Add(_timeSchedulers, time, loop, std::move(callback));
}

void Scheduler::RemoveTimer(const Callback& callback) {
    for (const auto& timer : _timeSchedulers) {
        if (timer->callback == callback) timer->destroyed = true;
    }
}

bool Scheduler::CheckIsExists(const Callback& callback) const {
    return std::ranges::any_of(_timeSchedulers, [&](const auto& timer) { return timer->callback == callback; });
}

void Scheduler::AddUnscaleTimer(float time, bool loop, Callback callback) {
    Add(_unscaleTimeSchedulers, time, loop, std::move(callback));
}

void Scheduler::RemoveUnScaleTimer(const Callback& callback) {
    MarkFirstDestroyed(_unscaleTimeSchedulers, callback);
}

void Scheduler::AddUpdator(Callback callback) {
    _updateScheduler.push_back(std::make_shared<Callback>(std::move(callback)));
}

void Scheduler::RemoveUpdator(const Callback& callback) {
    // Unlike a timer, the callback leaves the list at once. If it is removing itself, the shared
    // pointer in Update keeps it alive until it returns.
    const auto first = std::ranges::find_if(_updateScheduler, [&](const auto& known) { return *known == callback; });
    if (first != _updateScheduler.end()) _updateScheduler.erase(first);
}

RoutineHandle Scheduler::StartRoutine(Routine routine) {
    if (!m_routines) {
        m_routines =
            SceneObject::Create("Scheduler", &World::Instance().systemRoot()).AddComponent<SchedulerRoutines>();
    }
    return m_routines->StartRoutine(std::move(routine));
}

void Scheduler::ClearAll() {
    _frameDelegates.clear();
    _timeSchedulers.clear();
    _unscaleTimeSchedulers.clear();
    _updateScheduler.clear();
    // Restarting the count relies on the frame timers being cleared above: their due frames refer
    // to the old count, so a survivor due at 500 would wait through 500 new frames.
    _curFrame = 0;
    if (m_routines) m_routines->StopAllRoutines();
}

size_t Scheduler::timerCount() const {
    return _frameDelegates.size() + _timeSchedulers.size() + _unscaleTimeSchedulers.size() + _updateScheduler.size();
}

}  // namespace hc
