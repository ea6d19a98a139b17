#include "matchcore/engine/MatchTasks.h"

#include "matchcore/engine/GameMatch.h"

namespace hc {

bool WaitMatchTime::Step() {
    elapsed += m_match.deltaTime;
    return elapsed < duration;
}

void MatchCoroutineCenter::StartCoroutine(std::unique_ptr<MatchTask> task) {
    coroutines.push_back({std::move(task), nullptr});
}

void MatchCoroutineCenter::Update() {
    // A step may start further tasks, which then run in this update, too.
    for (size_t i = 0; i < coroutines.size();) {
        bool goesOn = false;
        try {
            goesOn = Step(i);
        } catch (...) {
            End(i);  // otherwise the task would throw again in every update
            throw;
        }
        if (goesOn) {
            ++i;
        } else {
            End(i);
        }
    }
}

bool MatchCoroutineCenter::Step(size_t index) {
    if (coroutines[index].waitsFor && coroutines[index].waitsFor->Step()) return true;
    MatchTask& task = *coroutines[index].task;
    if (!task.Step()) return false;
    coroutines[index].waitsFor = task.current();
    return true;
}

void MatchCoroutineCenter::End(size_t index) {
    coroutines.erase(coroutines.begin() + static_cast<ptrdiff_t>(index));
}

void MatchTimer::Reset() {
    _loop = 0;
    m_counter = IM::Number::zero;
}

void MatchTimer::SetTimer(IM::Number time) {
    Reset();
    m_timer = time;
}

void MatchTimer::Update(IM::Number fDeltaTime) {
    if (stop) return;
    m_counter += fDeltaTime;
    if (m_counter <= m_timer) return;
    m_counter = IM::Number::zero;  // time beyond the interval isn't carried over
    m_onTimer();
    if (m_loopTime != ENDLESS && ++_loop >= m_loopTime) stop = true;
}

}  // namespace hc
