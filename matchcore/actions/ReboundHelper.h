// Whether a player can reach the loose ball now: by how high it will be when his clip reaches for it, and by how far
// away it is.
#pragma once

#include "base/Name.h"
#include "matchcore/terms/MatchUtils.h"
#include "matchcore/terms/PlayerStateType.h"

namespace hc {

class Player;
class SkillInstance;

struct ReboundHelper {
    // Without a skill, with his basic one for the state: eRebound or eReboundingBall.
    static bool InReboundRange(const Player& player, const SkillInstance* skill, PlayerStateType state);
    static RangeValue GetHeightRange(const Player& player, const SkillInstance* skill);
    static RangeValue GetDefaultHeightRange(const Player& player, PlayerStateType state);
    static IM::Number GetMaxDist(const Player& player, const SkillInstance* skill);
    static IM::Number GetDefaultMaxDist(const Player& player);
    // From the start of the clip to the moment at which it reaches for the ball.
    static IM::Number GetEventTime(const Player& player, const SkillInstance* skill, PlayerStateType state);
    static IM::Number GetDefalutEventTime(const Player& player, PlayerStateType state);
    static Name ParseReboundAction(const Player& player, const SkillInstance& skill, PlayerStateType state);
};

}  // namespace hc
