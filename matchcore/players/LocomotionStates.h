// Standing, holding the ball, running and sprinting: what a player does while no action runs. The stick leads from one
// to the other, and any skill that is chosen leaves them.
#pragma once

#include "matchcore/players/PlayerMovement.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

// Of a player who was just made, or who is out of play.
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

// The stand of some special modes: nobody faces an opponent.
class PlayerState_Stand_Simple : public PlayerState_Stand {
public:
    using PlayerState_Stand::PlayerState_Stand;
    Name DetermineAction() override;
};

// The defender of the layup and dunk practice: he only blocks.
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

// The ball in both hands. Whoever has dribbled before may not dribble again: he can only turn on the spot.
class PlayerState_Hold : public PlayerState {
public:
    PlayerState_Hold(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    bool IsCommandValid(Command cmd) const override;
    using PlayerState::AddValidStateTrasition;  // a lesson may allow more

private:
    bool m_mayPostUp = false;  // he had not dribbled when he took hold of the ball
};

// One such turn, in steps of 45 degrees.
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
    bool m_bSwitchBall = false;  // the dribble goes from one hand to the other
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
