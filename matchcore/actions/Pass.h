// A pass. When it begins, defenders who stand in its lane contest it. At the clip's key frame the ball leaves for the
// receiver, or for the point where a defender will intercept it. On the run, the clip plays on top of the run.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_Pass : public PlayerState_Skill {
public:
    PlayerState_Pass(PlayerStateMachine& owner, GameMatch& match);
    std::vector<Name> GetMixingAnimationList() const override;
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    // Whether the skill is the throw across the whole court, which nobody contests and for which the receiver jumps.
    static bool IsFarThrow(uint32_t skillId) { return skillId == 7318; }

    IM::Number passFactor;  // probability that a far throw is caught cleanly

protected:
    void _OnActionDone() override;

private:
    void ContestLane();
    bool IsInLane(const Player& candidate, const SkillInstance& interception) const;
    void _OnPass();

    IM::Vector3 m_interceptedPos;
    Player* m_interceptor = nullptr;
    Player* passTarget = nullptr;
    IM::Number eventPassTime;
    bool eventHandled = false;
    IM::Vector3 _playerForward;  // direction that he keeps during a pass on the run
    int _playerMoveDir = -1;
};

}  // namespace hc
