// The base class of the three dunks: with the ball in hand, on a lob, and after a missed shot. The clip's root motion
// is scaled so that the hand reaches the rim. There, one random number decides whether the ball goes in.
#pragma once

#include "matchcore/fixmath/PrecNumber.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

// Lets the view correct a dunker's height, so that tall and small players reach the same rim. The correction is applied
// gradually, over the last part of the jump.
class IStateDunk {
public:
    virtual ~IStateDunk() = default;
    virtual bool m_readyDownTime() const = 0;  // whether the correction of the height has begun
    virtual IM::Number m_easingTime() const = 0;

    float m_costEasingTime = 0;  // seconds since the correction began, counted by the view
};

class DunkState : public PlayerState_Skill, public IStateDunk {
public:
    using PlayerState_Skill::PlayerState_Skill;
    bool m_readyDownTime() const override { return readyDownTime; }
    IM::Number m_easingTime() const override { return easeingTime; }

protected:
    // Finds two moments in the clip: the ball reaches the rim, and the correction of the player's height begins.
    // Returns false, and logs an error, if the clip has no Root2BallOffSet key frame.
    bool PrepareDunk(const AnimAttr* clip);
    void ResetEasing();
    void UpdateEasing(IM::Number fDeltaTime, IM::Number delay = {});
    // Returns the ball's position at a time of the clip.
    virtual IM::Vector3 BallAt(Name clip, IM::Number time) const;
    // Returns the scale of the clip's root motion with which the hand reaches the rim.
    IM::Number ReachScale(Name clip, IM::Number dunkTime, const AnimAttr& attr) const;
    void SetRootScale(IM::Number z);
    // Finishes the dunk. It succeeds if the random number `drawn` is below the success rate. After a miss, two more
    // random numbers decide where the ball flies, and `missRise` is its upward speed.
    void PutBallOnRim(IM::Number drawn, IM::Number missRise);
    // Dunks a ball that the player has caught in the air.
    void DunkCaughtBall();
    // Takes the ball, even from another player. `bCatch` decides whether listeners are notified of a catch or of a
    // grab.
    void TakeBall(bool bCatch);

    IM::PrecNumber m_dunkRate;
    IM::Number frameRate;
    IM::Number eventDunkTime;

private:
    IM::Number downTime;
    IM::Number countDownTime;
    bool readyDownTime = false;
    IM::Number easeingTime;
};

}  // namespace hc
