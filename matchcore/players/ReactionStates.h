// The states into which other players' actions put a player: he falls, is knocked back, loses the ball, is blocked or
// crossed over. Each state plays one clip, and accepts no command until the clip ends.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_FallGround : public PlayerState {
public:
    PlayerState_FallGround(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;

protected:
    void _OnActionDone() override;
};

class PlayerState_FallLostBall : public PlayerState {
public:
    enum class Step : int32_t { eFall, eHipGrounded };

    PlayerState_FallLostBall(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

    Step m_step = Step::eFall;

protected:
    void _OnActionDone() override;
};

class PlayerState_Knocked : public PlayerState {
public:
    PlayerState_Knocked(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    bool m_bKnockedRecover = false;
    // Whether PlayerState_Hold follows, if the player has the ball; set before the transition to this state.
    bool m_bToHoldBall = false;
};

// Some special modes use this class instead of PlayerState_Knocked. It changes nothing, so the player behaves the same.
class PlayerState_Knocked_NoHold : public PlayerState_Knocked {
public:
    using PlayerState_Knocked::PlayerState_Knocked;
};

class PlayerState_Stolen : public PlayerState {
public:
    PlayerState_Stolen(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void OnExit() override;
    void OnLostBall();

    bool m_bLostBall = true;  // false if the stealer already has the ball; set before the transition to this state

protected:
    void _OnActionDone() override;
};

// The base class of the states of a player who is blocked in the air, or beaten by a crossover. If he is beaten, `left`
// selects one of two clips.
class PlayerState_Sided : public PlayerState {
public:
    using PlayerState::PlayerState;
    void OnEnter(PlayerState* lastState) override;

    bool left = false;  // whether the opponent gets past on the player's left; set before the transition to this state

protected:
    void _OnActionDone() override;

    bool m_usesRootMotion = true;
};

class PlayerState_Blocked : public PlayerState_Sided {
public:
    PlayerState_Blocked(PlayerStateMachine& owner, GameMatch& match);
};

class PlayerState_Crossed : public PlayerState_Sided {
public:
    PlayerState_Crossed(PlayerStateMachine& owner, GameMatch& match);
};

class PlayerState_CrossedDown : public PlayerState_Sided {
public:
    PlayerState_CrossedDown(PlayerStateMachine& owner, GameMatch& match);
};

}  // namespace hc
