// The wind-up of a jump shot. If the player lets go of the button before the clip's key frame, it becomes a pump fake,
// which ends at that frame. Otherwise PlayerState_Shoot continues with the same clip.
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

    SkillInstance* mCachedShootSkill = nullptr;  // the shot for which he winds up

protected:
    void _OnActionDone() override;

private:
    bool mCanShoot = false;
};

// The wind-up in shooting practice, where a shot can't be cancelled.
class PlayerState_PrepareToShoot_ForceShoot : public PlayerState_PrepareToShoot {
public:
    using PlayerState_PrepareToShoot::PlayerState_PrepareToShoot;
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

private:
    SkillInstance* _inst = nullptr;
};

}  // namespace hc
