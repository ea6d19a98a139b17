// Tasks that wait in match time. A match never reads a wall clock: every delay counts game updates, so all machines
// continue in the same update. A task is a small object with steps. MatchCoroutineCenter steps each task once in every
// late update. A task may wait for another task, and continues in the update in which the other finishes. Tasks can't
// be cancelled. So before a task acts, it must check whether its action is still wanted.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "matchcore/fixmath/Number.h"

namespace hc {

class GameMatch;

class MatchTask {
public:
    virtual ~MatchTask() = default;
    // Runs the task until it has to wait. Returns false when the task has finished.
    virtual bool Step() = 0;
    // Returns another task that must finish before the next Step(). If it is nullptr, Step() is called in the next
    // update.
    virtual MatchTask* current() { return nullptr; }
};

class WaitMatchTime : public MatchTask {
public:
    WaitMatchTime(const GameMatch& match, IM::Number seconds) : m_match(match), duration(seconds) {}
    bool Step() override;

private:
    const GameMatch& m_match;
    IM::Number duration;
    IM::Number elapsed;
};

class MatchCoroutineCenter {
public:
    // Starts a task. Its first step runs in the next Update(), or in the current one if another task starts it.
    void StartCoroutine(std::unique_ptr<MatchTask> task);
    void Update();

private:
    struct CoroutineInfo {
        std::unique_ptr<MatchTask> task;
        MatchTask* waitsFor = nullptr;
    };
    bool Step(size_t index);
    void End(size_t index);

    std::vector<CoroutineInfo> coroutines;
};

// A timer that calls `onTimer` whenever more than `interval` seconds have passed. It stops after `loopTime` calls,
// unless that is ENDLESS. The owner of the timer must call Update().
class MatchTimer {
public:
    static constexpr int ENDLESS = -1;

    MatchTimer(IM::Number interval, std::function<void()> onTimer, int loopTime = ENDLESS)
        : m_timer(interval), m_onTimer(std::move(onTimer)), m_loopTime(loopTime) {}

    void Reset();
    void SetTimer(IM::Number time);
    IM::Number Remaining() const { return m_timer - m_counter; }
    void Update(IM::Number fDeltaTime);

    bool stop = false;

private:
    IM::Number m_timer;
    IM::Number m_counter;
    std::function<void()> m_onTimer;
    int m_loopTime;
    int _loop = 0;
};

}  // namespace hc
