// A defender cuts off a pass. PlayerState_Pass has decided that he will, and where. He turns to the passer and waits
// until the ball is so near that his clip meets it. Then he catches it, or knocks it away.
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

    // Whether he can meet the pass from where he stands. `ballPosWhenIntercepted` receives the meeting point.
    bool CanIntercept(const SkillInstance& skill, const Player& passer, const Player& catcher,
                      IM::Vector3& ballPosWhenIntercepted);

    // PlayerState_Pass sets these three before it calls CanIntercept().
    Player* m_passer = nullptr;
    Player* m_catcher = nullptr;
    bool m_bGetBall = false;  // he catches the ball; otherwise he knocks it away

protected:
    Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const override;

private:
    bool IsPassFlying() const;
    bool IsPassComing() const;
    bool IsBallWithinReach() const;
    void _OnBlock(bool isLeaving);

    Name m_cachedAction;
    IM::Number m_fActDistance;  // the clip starts when the ball is this far from the meeting point
    IM::Number m_fEventTime;
    bool m_bOnEvent = false;
    bool m_bActing = false;
};

}  // namespace hc
