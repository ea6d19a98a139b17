// A defender cuts off a pass. The pass decided that he will, and where; he waits, turned to the passer, until the ball
// is so near that his clip meets it, and then takes it or knocks it away.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_Interception : public PlayerState_Skill {
public:
    PlayerState_Interception(PlayerStateMachine& owner, GameMatch& match)
        : PlayerState_Skill(owner, match, State::eInterception) {}
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    // Whether he can meet the pass from where he stands, and the point at which he will.
    bool CanIntercept(const SkillInstance& skill, const Player& passer, const Player& catcher,
                      IM::Vector3& ballPosWhenIntercepted);

    // Written by the pass, before anything else.
    Player* m_passer = nullptr;
    Player* m_catcher = nullptr;
    bool m_bGetBall = false;  // else he knocks it away

protected:
    Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const override;

private:
    bool IsPassFlying() const;
    bool IsPassComing() const;
    bool IsBallWithinReach() const;
    void _OnBlock(bool isLeaving);

    Name m_cachedAction;
    IM::Number m_fActDistance;  // from the ball to the meeting point when the clip must start
    IM::Number m_fEventTime;
    bool m_bOnEvent = false;
    bool m_bActing = false;
};

}  // namespace hc
