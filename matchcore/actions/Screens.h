// A screen: an attacker without the ball stands still in a defender's way. Whoever runs into him squeezes past or
// falls. The colliders of both players tell these states of the contact.
#pragma once

#include "matchcore/engine/MatchTasks.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

// Held as long as the command. For the first second he does nothing but stand.
class PlayerState_PickAndRoll : public PlayerState_Skill {
public:
    PlayerState_PickAndRoll(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    void OnCollided(Player& defender);

    bool m_bEnablePickAndRoll = false;  // until he has stopped one defender
    IM::Number m_fInfluRadius = IM::Number::two;
    bool m_bOnCollide = false;  // he has met the defender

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
