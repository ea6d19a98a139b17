// The put-back: a player takes a missed shot out of the air and dunks it, unless somebody else has claimed the ball.
#pragma once

#include <vector>

#include "matchcore/actions/DunkState.h"

namespace hc {

class PlayerState_FollowingDunk : public DunkState {
public:
    PlayerState_FollowingDunk(PlayerStateMachine& owner, GameMatch& match)
        : DunkState(owner, match, State::eFollowingDunk) {}
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    // Returns all variants of a skill's clip: there is one for each place where the ball may be.
    static std::vector<Name> ClipsFor(Name clip);

private:
    Name _MatchAction() const;
    void _OnCatchBall();
    void _OnDunk();

    IM::Number eventCatchTime;
    bool eventDunkHandled = false;
    bool eventCatchHanled = false;
    bool m_scuess = true;  // he gets the ball
};

}  // namespace hc
