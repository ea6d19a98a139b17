// Calls functions on the main thread: after some frames, after some time, or in every frame. Also runs coroutines that
// don't belong to a component.
//
// A timer is identified by its callback, so it can be removed without a handle:
//
//     Scheduler::Instance().AddTimer(2, false, Scheduler::Call<&Door::Close>(*this));
//     Scheduler::Instance().RemoveTimer(Scheduler::Call<&Door::Close>(*this));
//
// An object that is destroyed before its timer has ended must remove the timer.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "base/Routine.h"
#include "base/Singleton.h"
#include "stage/objects/Ref.h"

namespace hc {

class Component;

class Scheduler : public Singleton<Scheduler> {
public:
    // Callbacks are equal if they have the same `owner` and the same `what`, which identifies the function. Both are
    // only compared, never dereferenced.
    struct Callback {
        const void* owner = nullptr;
        const void* what = nullptr;
        std::function<void()> run;

        friend bool operator==(const Callback& a, const Callback& b) { return a.owner == b.owner && a.what == b.what; }
    };
    template <auto function, class T>
    static Callback Call(T& owner) {
        return {&owner, &s_mark<function>, [&owner] { std::invoke(function, owner); }};
    }
    template <auto function>
    static Callback Call() {
        return {nullptr, &s_mark<function>, function};
    }

    // --- calls after a number of frames
    void AddFrame(uint32_t frame, bool loop, Callback callback);
    void RemoveFrame(const Callback& callback);  // removes the first equal callback

    // --- calls after a number of seconds of scaled time, counted from the next Update
    void AddTimer(float time, bool loop, Callback callback);
    void RemoveTimer(const Callback& callback);  // removes all equal callbacks
    // Returns whether a timer has this callback. A removed timer still counts until the next Update.
    bool CheckIsExists(const Callback& callback) const;

    // --- calls after a number of real seconds, regardless of the time scale
    void AddUnscaleTimer(float time, bool loop, Callback callback);
    void RemoveUnScaleTimer(const Callback& callback);  // removes the first equal callback

    // --- calls in every frame, until the next scene is loaded
    void AddUpdator(Callback callback);
    void RemoveUpdator(const Callback& callback);  // removes the first equal callback
    void ClearUpdator() { _updateScheduler.clear(); }

    // Starts a coroutine, and immediately runs it until it first waits. It continues across scene changes until it
    // ends, is stopped, or ClearAll is called.
    RoutineHandle StartRoutine(Routine routine);

    void ClearAll();
    // Runs all callbacks that are due. If a callback throws, the exception is logged, and the other callbacks still
    // run.
    void Update();

    size_t timerCount() const;

private:
    // `period` and `due` are in frames or in seconds, depending on the list that contains the timer.
    struct Timer {
        double period = 0;
        double due = 0;
        bool hasDueTime = false;
        bool IsLoop = false;
        bool destroyed = false;
        Callback callback;
    };
    using Timers = std::vector<std::shared_ptr<Timer>>;

    static Timer& Add(Timers& timers, double period, bool loop, Callback callback);
    static void MarkFirstDestroyed(const Timers& timers, const Callback& callback);
    static void RunDue(Timers& timers, double now);

    template <auto function>
    static inline char s_mark;

    Timers _frameDelegates;
    Timers _timeSchedulers;
    Timers _unscaleTimeSchedulers;
    std::vector<std::shared_ptr<Callback>> _updateScheduler;
    uint32_t _curFrame = 0;
    Ref<Component> m_routines;
};

}  // namespace hc
