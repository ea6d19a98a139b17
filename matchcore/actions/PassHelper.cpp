/*
 * Picks the receiver by comparing the angle between the passer's view and each eligible team-mate,
 * whatever the distance.
 */
#include "matchcore/actions/PassHelper.h"

#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

using IM::Number;
using IM::Vector3;

Player* PassHelper::ChoosePassTarget(const Player& passer) {
    using enum PlayerStateType;
    Player* target = nullptr;
    Number least = Number::max;
    for (Player* mate : *passer.m_team) {
        const PlayerStateType state = mate->m_StateMachine->curStateType();
        if (mate == &passer || state == eFallGround || state == eRebound || state == eBlock) continue;
        const Number angle = Vector3::AngleRad(passer.forward(), passer.GetDirToOther(mate));
        // Equal angles pass this test, so the later team-mate in the list wins a tie. Number::max
        // lets the first eligible one in.
        if (angle > least) continue;
        least = angle;
        target = mate;
    }
    return target;
}

}  // namespace hc
