// The states of a player who performs no action: he stands, holds the ball, runs or sprints. The stick switches between
// these states, and a skill ends them.
#pragma once

#include "matchcore/players/PlayerMovement.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

// The state of a player who has just been created, or who isn't in play, as during the opening. No clip plays.
class PlayerState_None : public PlayerState {
public:
    PlayerState_None(PlayerStateMachine& owner, GameMatch& match) : PlayerState(owner, match, State::eNone) {}
    void OnEnter(PlayerState* lastState) override;
};

class PlayerState_Stand : public PlayerState {
public:
    PlayerState_Stand(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    virtual Name DetermineAction();

private:
    bool m_bOrigWithBall = false;
};

// The standing state in some special modes: the player doesn't take a defensive stance.
class PlayerState_Stand_Simple : public PlayerState_Stand {
public:
    using PlayerState_Stand::PlayerState_Stand;
    Name DetermineAction() override;
};

// The standing state of the defender in the layup and dunk practice, who can only block.
class PlayerState_PractiseLayupDunk_Stand : public PlayerState {
public:
    PlayerState_PractiseLayupDunk_Stand(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    virtual Name DetermineAction();

private:
    bool IsEncounterOffense() const;

    bool m_encounterOffense = false;
};

// The player holds the ball in both hands. If he has already dribbled, the stick only turns him on the spot.
class PlayerState_Hold : public PlayerState {
public:
    PlayerState_Hold(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    bool IsCommandValid(Command cmd) const override;
    using PlayerState::AddValidStateTrasition;  // public, because a tutorial allows further commands

private:
    bool m_mayPostUp = false;  // whether the player hadn't dribbled yet when this state began
};

// Turns a player who holds the ball to the stick's direction, rounded to 45 degrees. Then PlayerState_Hold follows.
class PlayerState_LockTurn : public PlayerState {
public:
    PlayerState_LockTurn(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
};

class PlayerState_Run : public PlayerState {
public:
    enum class Type : int32_t { eFree, eBackward };

    PlayerState_Run(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    bool IsBackward() const { return m_type == Type::eBackward; }

private:
    Type _GetRunAction() const;
    bool IsTurning() const;
    IM::Number GetPlaySpeed() const;
    void _SwitchBall(IM::Number fDeltaTime);

    Type m_type = Type::eFree;
    IM::Number m_fRunSpeed;
    bool m_bSwitchBall = false;  // whether the player is changing the dribbling hand
    IM::Number m_switchTime;
    Name m_switchBallAnim;
    bool m_isTurning = false;
    bool m_speedChanged = false;
};

class PlayerState_Rush : public PlayerState {
public:
    PlayerState_Rush(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

private:
    const PlayerMovement::MoveAttribute& Movement() const;
};

}  // namespace hc
