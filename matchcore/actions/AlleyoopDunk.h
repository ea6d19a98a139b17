// The second half of an alley-oop: the receiver jumps so that he meets the lob in the air, and dunks it. When the
// catch was spoilt he comes down with the ball in his hands. The passer decides that before the ball leaves him.
#pragma once

#include "matchcore/actions/DunkState.h"

namespace hc {

class PlayerState_AlleyoopDunk : public DunkState {
public:
    PlayerState_AlleyoopDunk(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    // When the lob leaves the passer: chooses the clip, and answers where his hands will meet the ball and at what time
    // of the clip.
    IM::Vector3 PlanCatch(IM::Number& catchTime);

    bool CatchBallSucess = false;
    IM::Number PassTimeFromPasser;  // of the lob's flight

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
    Name m_matchAction;  // from the pass to the end of the state
    IM::Number m_delayTime;
    bool m_isPlayed = false;
};

}  // namespace hc
