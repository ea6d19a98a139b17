// Catching a missed shot, and tipping it up again. No random number decides who gets the ball: the first player who
// jumps within reach claims it, and gets it at the key frame of his clip.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_Rebound : public PlayerState_Skill {
public:
    enum class FailReason : int32_t { None, OutOfRange, TooEarly, TooLate };

    PlayerState_Rebound(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnGround() override;
    void OnExit() override;

    Name ParseAction(const SkillInstance& skill) const { return _ParseAction(skill); }

    bool m_success = false;
    bool tooLate = false;  // he jumped too early or too late
    IM::Number heiScale;   // factor for the displayed height of his jump
    // Tutorials set these to decide his next jump. m_forceToWin works only on a rebound that nobody has claimed.
    bool m_forceToLose = false;
    bool m_forceToWin = false;

    // Statistics of this match, for reports.
    int32_t count = 0;
    int32_t succCount = 0;
    IM::Number maxDist2BasketOnSucc;  // the player's largest distance from the basket
    IM::Number maxDist2BallOnSucc;
    IM::Number maxDistBall2FloorOnSucc;

protected:
    void _OnActionDone() override;

private:
    bool IsForcedToWin(const UBasketball& ball) const;
    void TurnToBall(const IM::Vector3& ballPos);
    IM::Number ClipScale(const IM::Vector3& ballPos) const;
    void NotifyFailure(const UBasketball& ball, bool isTipOff);
    void GrabRebound(UBasketball& ball);
    void CountAttempt(const UBasketball& ball);

    const IM::Number heightReboundFactor;  // value of heiScale for a jump that misses the ball
    FailReason m_reason = FailReason::None;
    IM::Number eventReboundTime;
    bool eventHandled = false;
};

// Tips a missed shot up again. The skill limits how often he can do so in a row.
class PlayerState_ReboundingBall : public PlayerState_Skill {
public:
    PlayerState_ReboundingBall(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

    // Returns the skill's clip. Centres have their own, since they tip higher than the others.
    static Name ParseAction(const Player& player, const SkillInstance& skill);

private:
    void PrepareTip(UBasketball& ball);
    void Tip(UBasketball& ball);

    IM::Number m_reboundingTime;
    bool m_eventHanled = false;
    bool m_success = false;
    IM::Vector3 m_initPos;  // point from which the ball is tipped up
};

}  // namespace hc
