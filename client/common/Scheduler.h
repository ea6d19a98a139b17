// Calls back on the main thread: after some frames, after some time, or in every frame. It also runs routines that have
// no component of their own.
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
    // Callbacks are equal if their `owner` and `what` are. These two are only compared, never dereferenced.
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

    // --- after so many frames
    void AddFrame(uint32_t frame, bool loop, Callback callback);
    void RemoveFrame(const Callback& callback);  // removes the first equal callback

    // --- after so many seconds of scaled time, counted from the next Update
    void AddTimer(float time, bool loop, Callback callback);
    void RemoveTimer(const Callback& callback);  // removes all equal callbacks
    // Returns whether a timer has this callback. A removed one counts until the next Update.
    bool CheckIsExists(const Callback& callback) const;

    // --- after so many seconds, whatever the time scale is
    void AddUnscaleTimer(float time, bool loop, Callback callback);
    void RemoveUnScaleTimer(const Callback& callback);  // removes the first equal callback

    // --- in every frame, until the next scene is loaded
    void AddUpdator(Callback callback);
    void RemoveUpdator(const Callback& callback);  // removes the first equal callback
    void ClearUpdator() { _updateScheduler.clear(); }

    // Runs the routine to its first wait at once. It goes on across scenes until it ends, is stopped, or ClearAll is
    // called.
    RoutineHandle StartRoutine(Routine routine);

    void ClearAll();
    // Runs all callbacks that are due. One that throws is logged, and counts as done.
    void Update();

    size_t timerCount() const;

private:
    // `period` and `due` are in frames or in seconds, depending on the list that contains the timer.
    struct Timer {
        double period = 0;
        double due = 0;
        bool isPlaced = false;
        bool IsLoop = false;
        bool destroyed = false;
        Callback callback;
    };
    using Timers = std::vector<std::shared_ptr<Timer>>;

    static Timer& Add(Timers& timers, double period, bool loop, Callback callback);
    static void MarkFirst(const Timers& timers, const Callback& callback);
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
