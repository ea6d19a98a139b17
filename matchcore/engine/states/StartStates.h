// The phases before live play. After a goal or a shot-clock foul, a match returns to MatchStateBegin.
#pragma once

#include <vector>

#include "base/Event.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/MatchTasks.h"

namespace hc {

// Shows the rules of a special mode until a person closes them. Block storm always begins with this state, the other
// special modes only in career matches.
class MatchStateShowRule : public MatchState {
public:
    explicit MatchStateShowRule(MatchStateMachine& owner) : MatchState(owner, State::eShowRule) {}

    void OnEnter(MatchState* lastState) override;
    void OnExit() override { m_inputs.clear(); }
    bool IsCommandValid(Command command) override { return false; }
    void End();

private:
    std::vector<Subscription> m_inputs;
};

// The opening show. It ends after the time set by the scene, or when somebody touches the screen.
class MatchStateOpening : public MatchState {
public:
    explicit MatchStateOpening(MatchStateMachine& owner) : MatchState(owner, State::eOpening) {}

    void OnEnter(MatchState* lastState) override;
    void OnExit() override { m_inputs.clear(); }
    void PlayerCloseUp();

    IM::Number duration = IM::Number::FromInt(5);

private:
    std::vector<Subscription> m_inputs;
};

// Shows the players in close-up. After five seconds the mode's OnReady() decides how play starts.
class MatchStatePlayerCloseUp : public MatchState {
public:
    static constexpr IM::Number BEGIN_WAIT_TIME = IM::Number::FromInt(5);

    explicit MatchStatePlayerCloseUp(MatchStateMachine& owner) : MatchState(owner, State::ePlayerCloseUp) {}

    void OnEnter(MatchState* lastState) override;
    void OnExit() override;
    bool IsCommandValid(Command command) override { return false; }
};

// The jump ball. After a countdown the ball is tossed up, and play begins when a player holds it.
class MatchStateTipOff : public MatchState {
public:
    explicit MatchStateTipOff(MatchStateMachine& owner);

    void OnEnter(MatchState* lastState) override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;
    void GameUpdate(IM::Number fDeltaTime) override;
    void OnExit() override;
    bool IsCommandValid(Command command) override { return command == Command::Rebound; }

    IM::Number countDownTime() const { return m_timer.Remaining(); }

    Event<> onCounterDone;
    bool counterDone = false;

protected:
    virtual void _OnCounterDone();
    virtual void _OnEnableTipOff();

private:
    MatchTimer m_timer;
};

// The start of an attack. During a countdown, the attackers must stay at the three-point line or beyond it, and the
// defenders inside. Some special modes have other rules.
class MatchStateBegin : public MatchState {
public:
    explicit MatchStateBegin(MatchStateMachine& owner) : MatchState(owner, State::eBegin) {}

    void OnEnter(MatchState* lastState) override;
    void GameUpdate(IM::Number fDeltaTime) override { _StateGuade(fDeltaTime); }
    void OnExit() override { m_fCurTime = IM::Number::zero; }
    bool IsCommandValid(Command command) override { return command == Command::Switch; }

    IM::Number countTime() const { return m_fCurTime; }

    bool needShowScreenShotAmin = true;

protected:
    virtual void _StateGuade(IM::Number fDeltaTime);

private:
    IM::Number m_fCurTime;
};

}  // namespace hc
