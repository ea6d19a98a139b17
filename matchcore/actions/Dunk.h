// A dunk with the ball in hand. Its success rate is calculated when it begins.
#pragma once

#include "matchcore/actions/DunkState.h"
#include "matchcore/actions/PassFromShot.h"

namespace hc {

class PlayerState_Dunk : public DunkState {
public:
    PlayerState_Dunk(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    bool CanPass() const override { return m_passFromShot.MayStillPass(*this); }

    // Returns the pass that he will play instead of dunking, or nullptr.
    const SkillInstance* passSkillInstance() const { return m_passFromShot.passSkillInstance; }

protected:
    Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const override;

private:
    void CountAttempt();
    void _OnDunk();

    PassFromShot m_passFromShot;
    bool eventHandled = false;
};

}  // namespace hc
