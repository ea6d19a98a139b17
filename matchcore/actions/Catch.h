// Catching a pass, and calling for one.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

// Catches a pass. The player gets the ball or misses it at the clip's key frame, or at the end of the state if that
// comes first.
class PlayerState_Catch : public PlayerState {
public:
    PlayerState_Catch(PlayerStateMachine& owner, GameMatch& match);
    std::vector<Name> GetMixingAnimationList() const override;
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

protected:
    IM::Number _GetActionDoneTime(Name fromAction, Name toAction) const override;
    void _OnActionDone() override;

private:
    void HandleCatchEvent();
    void _OnCatch(UBasketball& ball);
    void _OnMissCatch(UBasketball& ball);

    IM::Number m_eventTime;
    bool m_eventHandled = false;
};

// Calls for the ball, with a gesture on top of whatever he is doing.
class PlayerState_RequireBall : public PlayerState_Skill {
public:
    PlayerState_RequireBall(PlayerStateMachine& owner, GameMatch& match);
    std::vector<Name> GetMixingAnimationList() const override;
    void OnEnter(PlayerState* lastState) override;
    bool EnableSendShortMsg() const override;
};

}  // namespace hc
