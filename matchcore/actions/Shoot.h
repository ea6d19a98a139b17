// A jump shot. An event of the clip starts the timing bar. At the release, the success rate is calculated from the
// shooter, his position, the defender and the bar. One random number decides whether the shot goes in, and the ball
// gets a flight with that result.
#pragma once

#include "matchcore/fixmath/PrecNumber.h"
#include "matchcore/players/PlayerState.h"

namespace hc {

class PlayerState_Shoot : public PlayerState_Skill {
public:
    PlayerState_Shoot(PlayerStateMachine& owner, GameMatch& match) : PlayerState_Skill(owner, match, State::eShoot) {}
    void OnEnter(PlayerState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    // Starts the timing bar. Called by an event of the clip, `frameToShoot` frames before the release.
    void BeginShoot(uint32_t frameToShoot);

private:
    void StartClip(const AnimAttr* clip);
    void _OnShoot();
    IM::PrecNumber CalcRate(bool isOpen) const;
    void NotifyDisturbed(Player* disturber, bool isOpen, bool isSuccess);

    IM::Number eventShootOutTime;
    bool eventHandled = false;
    IM::Number m_lastPrepareShootTime;  // how long the wind-up took; 0 without one
};

}  // namespace hc
