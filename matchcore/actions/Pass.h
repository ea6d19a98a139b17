// A pass. When it begins, defenders who stand in its lane contest it; at the clip's key moment the ball leaves for the
// receiver, or for the point where one of them will meet it. A pass on the run plays on top of the run.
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

    // The throw across the whole court: nobody contests it, and the receiver jumps for it.
    static bool IsFarThrow(uint32_t skillId) { return skillId == 7318; }

    IM::Number passFactor;  // how clean a far throw is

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
    IM::Vector3 _playerForward;  // while it runs beside the run
    int _playerMoveDir = -1;
};

}  // namespace hc
