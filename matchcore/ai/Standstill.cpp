#include "matchcore/ai/Standstill.h"

#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;

void Standstill::Update(const Player& player, Number deltaTime) {
    using enum PlayerStateType;
    // Distance in metres within which a player counts as standing still. It isn't zero, because two players who push
    // each other both move a little.
    constexpr Number kSamePlace = Number::Parts(0, 300);
    const PlayerStateType state = player.m_StateMachine->curStateType();
    const bool isOnHisFeet = state == eStand || state == eHold || state == eRun || state == eRush;
    if (isOnHisFeet && player.m_enableMovement &&
        MatchUtils::HorizonalDistance(player.position(), m_place) < kSamePlace) {
        m_time += deltaTime;
        return;
    }
    m_place = player.position();
    m_time = Number::zero;
}

}  // namespace hc
