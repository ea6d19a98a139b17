// A layup: a few steps to the point where the jump begins, the jump, and the release onto a precomputed flight. Its
// success rate is calculated when it begins.
#pragma once

#include "matchcore/actions/PassFromShot.h"
#include "matchcore/fixmath/PrecNumber.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_Layup : public PlayerState_Skill {
public:
    PlayerState_Layup(PlayerStateMachine& owner, GameMatch& match);
    void OnEnter(PlayerState* lastState) override;
    bool IsInCombo(int32_t comboId) const override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    bool CanPass() const override { return m_passFromShot.MayStillPass(*this); }

    // Returns the pass that he will play instead of the layup, or nullptr.
    const SkillInstance* passSkillInstance() const { return m_passFromShot.passSkillInstance; }
    // Whether he has released the ball.
    bool m_bShootOut() const { return eventHandled; }

protected:
    Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const override;

private:
    bool PlanGlide(const AnimAttr& clip, IM::Number toBasket);
    IM::Number JumpScale(const AnimAttr& clip, IM::Number toBasket) const;
    IM::PrecNumber _CalcLayupRate() const;
    void _OnLayup();

    PassFromShot m_passFromShot;
    IM::Number frameRate;
    IM::PrecNumber m_layupRate;
    bool m_bMoving = false;  // gliding to where the jump begins
    IM::Number m_movingTime;
    IM::Number m_movingTimeThreshold;
    IM::Vector3 m_vMovePos;
    IM::Number eventLayupTime;
    bool eventHandled = false;
};

}  // namespace hc
