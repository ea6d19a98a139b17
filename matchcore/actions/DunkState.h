// The base of the three dunks: with the ball in hand, on a lob, and after a missed shot. The clip's root motion is
// scaled so that the hand reaches the rim. There, one draw decides whether the ball goes in.
#pragma once

#include "matchcore/fixmath/PrecNumber.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

// Lets the view correct a dunker's height, so that tall and small players reach the same rim. The correction comes
// gradually, over the last part of the jump.
class IStateDunk {
public:
    virtual ~IStateDunk() = default;
    virtual bool m_readyDownTime() const = 0;  // the correction has begun
    virtual IM::Number m_easingTime() const = 0;

    float m_costEasingTime = 0;  // seconds of the correction that have passed, counted by the view
};

class DunkState : public PlayerState_Skill, public IStateDunk {
public:
    using PlayerState_Skill::PlayerState_Skill;
    bool m_readyDownTime() const override { return readyDownTime; }
    IM::Number m_easingTime() const override { return easeingTime; }

protected:
    // Reads from the clip when the dunk and the height correction come. False, with an error in the log, if the clip
    // has no key frames for them.
    bool PrepareDunk(const AnimAttr* clip);
    void ResetEasing();
    void UpdateEasing(IM::Number fDeltaTime, IM::Number delay = {});
    // Where the ball will be at a time of the clip.
    virtual IM::Vector3 BallAt(Name clip, IM::Number time) const;
    // Returns the scale of the clip's root motion with which the hand reaches the rim.
    IM::Number ReachScale(Name clip, IM::Number dunkTime, const AnimAttr& attr) const;
    void SetRootScale(IM::Number z);
    // Finishes the dunk: it succeeds if `drawn` is below his rate. After a miss, two more draws choose the ball's way,
    // and `missRise` is its upward speed.
    void PutBallOnRim(IM::Number drawn, IM::Number missRise);
    // Dunks a ball that he has caught in the air.
    void DunkCaughtBall();
    // Takes the ball, from whoever has it.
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
