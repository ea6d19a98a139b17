// The fight for a place under the basket. A player who boxes out turns to the basket, shuffles, and pushes the nearest
// opponent when they touch. If both box out, strength decides who pushes. Instead of pushing, a player may also spin
// past his opponent.
#pragma once

#include "matchcore/players/PlayerState.h"
#include "matchcore/terms/Directions.h"

namespace hc {

class PlayerState_Boxout : public PlayerState_Skill {
public:
    PlayerState_Boxout(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    // Returns false if the player goes on boxing out after a push, so that it doesn't cost him stamina again.
    bool IsNewSkill(PlayerState* lastState) const override;
    void Update(IM::Number fDeltaTime) override;

private:
    core::AnimType _GetBoxoutAction() const;
    bool TurnRound(Player& oppo);
    void PushBystander(Player& oppo);
    void PushRival(Player& oppo);
    bool _CalcFallDown(Player& oppo);

    IM::Number m_fMoveSpeed;
};

// The state of a player who pushes his opponent away.
class PlayerState_BoxoutCompete : public PlayerState {
public:
    PlayerState_BoxoutCompete(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;

protected:
    void _OnActionDone() override;
};

// The state of a player who is pushed away. He can't be pushed again until 0.3 seconds after it ends.
class PlayerState_BoxoutKnocked : public PlayerState {
public:
    PlayerState_BoxoutKnocked(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void OnExit() override;
    bool IsCoolDown() const;

    // Set both before the transition to this state.
    EDirection m_dir = EDirection::eForward;  // direction of the push, relative to where he faces
    bool m_bPush = false;                     // true: he falls; false: he staggers

protected:
    void _OnActionDone() override;

private:
    IM::Number exitTime;
};

class PlayerState_BoxoutTurnRound : public PlayerState_Skill {
public:
    PlayerState_BoxoutTurnRound(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;

protected:
    Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const override;
};

struct BoxoutTurnRoundHelper {
    // Whether the player spins past the opponent. If their positions allow it, their strength and a random number
    // decide. The function draws two random numbers and uses the second. Don't remove the first: all later random
    // numbers of the match would change.
    static bool MatchConditon(const Player& player, const Player& oppo);
};

}  // namespace hc
