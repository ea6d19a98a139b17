// The first half of an alley-oop: the lob. When it leaves the hand, the nearest rival on the receiver's way to the rim
// may spoil the catch. The receiver then jumps for the ball in PlayerState_AlleyoopDunk.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_AlleyoopPass : public PlayerState_Skill {
public:
    PlayerState_AlleyoopPass(PlayerStateMachine& owner, GameMatch& match);
    std::vector<Name> GetMixingAnimationList() const override;
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

private:
    Name _MatchPassAction() const;
    void _OnPass();
    bool _CalcSuccessRate() const;
    const Player* FindSpoiler() const;

    // Only a rival within this angle of the receiver's line to the basket can spoil the catch. In degrees.
    const IM::Number DISTURB_ANGLE;
    IM::Number eventPassTime;
    bool eventPassHandled = false;
    Player* passTarget = nullptr;
};

}  // namespace hc
