// The wind-up of a jump shot. Until the clip's key moment the shot can be called off, which makes it a pump fake: the
// clip runs back. Then PlayerState_Shoot goes on with the same clip.
#pragma once

#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_PrepareToShoot : public PlayerState_Skill {
public:
    PlayerState_PrepareToShoot(PlayerStateMachine& owner, GameMatch& match)
        : PlayerState_Skill(owner, match, State::ePrepareToShoot) {}
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    void OnPrepareToShoot();

    SkillInstance* mCachedShootSkill = nullptr;  // the shot that is wound up

protected:
    void _OnActionDone() override;

private:
    bool mCanShoot = false;
};

// In shooting practice nobody can call a shot off.
class PlayerState_PrepareToShoot_ForceShoot : public PlayerState_PrepareToShoot {
public:
    using PlayerState_PrepareToShoot::PlayerState_PrepareToShoot;
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

private:
    SkillInstance* _inst = nullptr;
};

}  // namespace hc
