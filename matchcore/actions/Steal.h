// A steal. At the clip's key frame, one random number decides whether it succeeds. If it does, a second one decides
// whether the stealer gets the ball, or knocks it loose.
#pragma once

#include "matchcore/players/PlayerState.h"
#include "matchcore/terms/PseudoRandom.h"

namespace hc {

class PlayerState_Steal : public PlayerState_Skill {
public:
    PlayerState_Steal(PlayerStateMachine& owner, GameMatch& match) : PlayerState_Skill(owner, match, State::eSteal) {}
    void OnEnter(PlayerState* lastState) override;
    void OnSteal();

    bool m_success = false;  // the last attempt succeeded

    // Statistics of this match, for reports.
    int32_t count = 0;
    int32_t succCount = 0;
    IM::Number maxDist2Target;  // longest distance of a successful steal

protected:
    void _OnActionDone() override;
    Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const override;

private:
    bool _StealBall(UBasketball& ball, Player& target, bool& isValid);
    void KnockLoose(const UBasketball& ball, Player& target);

    PseudoRandomGroup random;
};

}  // namespace hc
