// Catching a pass, and calling for one.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

// At the clip's key moment the ball is his, or slips through his hands. Whatever cuts the clip short only brings that
// moment forward.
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

// A gesture on top of whatever he is doing.
class PlayerState_RequireBall : public PlayerState_Skill {
public:
    PlayerState_RequireBall(PlayerStateMachine& owner, GameMatch& match);
    std::vector<Name> GetMixingAnimationList() const override;
    void OnEnter(PlayerState* lastState) override;
    bool EnableSendShortMsg() const override;
};

}  // namespace hc
