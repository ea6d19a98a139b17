// The second half of an alley-oop: the receiver jumps to meet the lob in the air, and dunks it. If a rival spoils the
// catch, the receiver still gets the ball, but lands with it instead of dunking. PlayerState_AlleyoopPass decides that
// beforehand.
#pragma once

#include "matchcore/actions/DunkState.h"

namespace hc {

class PlayerState_AlleyoopDunk : public DunkState {
public:
    PlayerState_AlleyoopDunk(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    // Called when the lob is thrown. Chooses the clip, and returns the point where the receiver's hands will meet the
    // ball. `catchTime` receives the clip's time at that moment.
    IM::Vector3 PlanCatch(IM::Number& catchTime);

    bool CatchBallSucess = false;
    IM::Number PassTimeFromPasser;  // flight time of the lob, in seconds

protected:
    void _OnActionDone() override;

private:
    IM::Vector3 BallAt(Name clip, IM::Number time) const override;
    Name MatchDunkAction();
    IM::Number SetRootMotionScale(const AnimAttr& clip);
    void _OnDunk();

    IM::Number eventCatchTime;
    bool eventDunkHandled = false;
    bool eventCatchHanled = false;
    Name m_matchAction;  // the clip chosen for the current lob; empty if there is none
    IM::Number m_delayTime;
    bool m_isPlayed = false;
};

}  // namespace hc
