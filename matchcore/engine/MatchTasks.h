// Waiting in match time. Nothing in a match looks at a clock on the wall: every delay counts game updates, so that
// all machines go on in the same one. A task is a small object with steps; the center steps each task once in every
// late update, and a task that waits for another is stepped when that one has finished, in the same pass. Nobody
// cancels a task: one that must not act any more finds out by itself.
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
    // Goes on to the next waiting point; false when the task has finished.
    virtual bool Step() = 0;
    // What it waits for now; none goes on in the next update.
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
    // Its first step comes with the next pass, or later in the one that is running.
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

// MatchUtils::Timer: calls back when strictly more than its interval has passed since the last time. Whoever owns it
// advances it.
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
