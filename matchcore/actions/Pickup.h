// Two ways to take a ball that nobody holds: picking it up, which the detector starts when the player touches it, and
// throwing himself at it, which is a skill.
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

    UBasketball* m_ballToPickup = nullptr;  // set before the switch, like the kind of clip

protected:
    void _OnActionDone() override;

private:
    void OnPickUp();

    IM::Number m_eventTime;
    bool m_eventHandled = false;
};

// Everything is settled when he throws himself; the key moment of the clip only carries it out.
class PlayerState_BodyThrowCatch : public PlayerState_Skill {
public:
    enum class Result : int32_t {
        Success,
        Owned,       // somebody has the ball, or is about to
        OutOfReach,  // too far, or too high
        Fumbled,     // he knocks it away
    };

    PlayerState_BodyThrowCatch(PlayerStateMachine& owner, GameMatch& match)
        : PlayerState_Skill(owner, match, State::eBodyThrowCatch) {}
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    // How far a player can throw himself; 0 for one who doesn't.
    static IM::Number GetMaxDistance(const Player& player);

    // Of this match, for reports.
    int32_t count = 0;
    IM::Number maxDist2BallOnSucc;
    IM::Number maxBallHeightOnSucc;
    int32_t minFrameCount = INT32_MAX;  // of the clip, in the shortest one

private:
    Result Judge(UBasketball& ball, bool& isValid);
    void _OnCatch(UBasketball& ball);

    IM::Number m_catchEventTime;
    IM::Number frameRate;
    bool m_processed = false;
    Result m_result = Result::Success;
};

}  // namespace hc
