// The fight for a place under the basket. A player who boxes out turns to the basket, shuffles, and pushes the nearest
// opponent when they touch; two who box out settle it by strength. The stronger one may spin past his man.
#pragma once

#include "matchcore/players/PlayerState.h"
#include "matchcore/terms/Directions.h"

namespace hc {

class PlayerState_Boxout : public PlayerState_Skill {
public:
    PlayerState_Boxout(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    // Coming back from a push costs nothing.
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

// Shoves the other one away.
class PlayerState_BoxoutCompete : public PlayerState {
public:
    PlayerState_BoxoutCompete(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;

protected:
    void _OnActionDone() override;
};

// Is shoved, and left alone for a moment after it.
class PlayerState_BoxoutKnocked : public PlayerState {
public:
    PlayerState_BoxoutKnocked(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void OnExit() override;
    bool IsCoolDown() const;

    // Set before the switch.
    EDirection m_dir = EDirection::eForward;  // in which he is pushed
    bool m_bPush = false;                     // off his feet; else he staggers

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
    // Draws twice when he stands right for it; the first value is not used.
    static bool MatchConditon(const Player& player, const Player& oppo);
};

}  // namespace hc
