// A screen: an attacker without the ball stands still in a defender's way. A defender who runs into him squeezes past,
// or falls. PlayerCollider reports the contact to the states of both players.
#pragma once

#include "matchcore/engine/MatchTasks.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

// The player who screens. He stands as long as the command is held, and for at least one second.
class PlayerState_PickAndRoll : public PlayerState_Skill {
public:
    PlayerState_PickAndRoll(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    void OnCollided(Player& defender);

    bool m_bEnablePickAndRoll = false;  // whether this screen can still stop a defender; it stops only one
    IM::Number m_fInfluRadius = IM::Number::two;
    bool m_bOnCollide = false;  // a defender has run into him

private:
    bool m_bFrozen = false;
    MatchTimer prNoMove;
};

class PlayerState_BePickedAndRolled : public PlayerState {
public:
    PlayerState_BePickedAndRolled(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override { m_bOnCollide = false; }
    void Update(IM::Number fDeltaTime) override;
    void OnCollided(Player& screener);
    bool IsFallGround() const;

private:
    bool m_bOnCollide = false;
};

}  // namespace hc
