// Two ways to take a ball that nobody holds: picking it up, which PickupDetector starts when the player touches it, and
// diving for it, which is a skill.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_Pickup : public PlayerState {
public:
    PlayerState_Pickup(PlayerStateMachine& owner, GameMatch& match);
    std::vector<Name> GetMixingAnimationList() const override;
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    UBasketball* m_ballToPickup = nullptr;  // set before the transition, together with m_animType

protected:
    void _OnActionDone() override;

private:
    void OnPickUp();

    IM::Number m_eventTime;
    bool m_eventHandled = false;
};

// A dive for the ball. The result is decided when the dive begins, and takes effect at the clip's key frame.
class PlayerState_BodyThrowCatch : public PlayerState_Skill {
public:
    enum class Result : int32_t {
        Success,
        Owned,       // somebody has the ball, or has claimed it
        OutOfReach,  // too far, or too high
        Fumbled,     // he knocks it away
    };

    PlayerState_BodyThrowCatch(PlayerStateMachine& owner, GameMatch& match)
        : PlayerState_Skill(owner, match, State::eBodyThrowCatch) {}
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    // Returns how far the player can dive, in metres; 0 if he has no skill for it.
    static IM::Number GetMaxDistance(const Player& player);

    // Statistics of this match, for reports.
    int32_t count = 0;
    IM::Number maxDist2BallOnSucc;
    IM::Number maxBallHeightOnSucc;
    int32_t minFrameCount = INT32_MAX;  // length of the shortest dive, in frames of its clip

private:
    Result Judge(UBasketball& ball, bool& isValid);
    void _OnCatch(UBasketball& ball);

    IM::Number m_catchEventTime;
    IM::Number frameRate;
    bool m_processed = false;
    Result m_result = Result::Success;
};

}  // namespace hc
