// What the three dunks have in common: with the ball in hand, on a lob, and after a miss. The way to the rim is
// stretched so that the hand gets there; one draw at the rim decides; and the ball goes through, or off the rim.
#pragma once

#include "matchcore/fixmath/PrecNumber.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

// The view of a dunker corrects his height for the size of his body. It eases that off over the last part of the jump,
// so that every hand meets the same rim.
class IStateDunk {
public:
    virtual ~IStateDunk() = default;
    virtual bool m_readyDownTime() const = 0;  // the easing has begun
    virtual IM::Number m_easingTime() const = 0;

    float m_costEasingTime = 0;  // how much of it is over: the view adds its frames
};

class DunkState : public PlayerState_Skill, public IStateDunk {
public:
    using PlayerState_Skill::PlayerState_Skill;
    bool m_readyDownTime() const override { return readyDownTime; }
    IM::Number m_easingTime() const override { return easeingTime; }

protected:
    // Sets the moments of the dunk and of the easing. False, with an error in the log, for a clip without key frames.
    bool PrepareDunk(const AnimAttr* clip);
    void ResetEasing();
    void UpdateEasing(IM::Number fDeltaTime, IM::Number delay = {});
    // Where the ball will be at a time of the clip.
    virtual IM::Vector3 BallAt(Name clip, IM::Number time) const;
    // How much the clip's way must be stretched.
    IM::Number ReachScale(Name clip, IM::Number dunkTime, const AnimAttr& attr) const;
    void SetRootScale(IM::Number z);
    // The dunk succeeds when the drawn value is below his rate. A miss draws twice more, and rises at `missRise`.
    void PutBallOnRim(IM::Number drawn, IM::Number missRise);
    // For a ball that he caught in the air: it is his dunk from here on.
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
