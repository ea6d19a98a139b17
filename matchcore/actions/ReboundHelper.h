// Whether a player can reach a rebound if he jumps now. It depends on how high the ball will be when his hands reach
// for it, and on how far away it is now.
#pragma once

#include "base/Name.h"
#include "matchcore/terms/MatchUtils.h"
#include "matchcore/terms/PlayerStateType.h"

namespace hc {

class Player;
class SkillInstance;

struct ReboundHelper {
    // Whether the player can reach the rebound if he jumps now. `state` is eRebound or eReboundingBall. If `skill` is
    // nullptr, the reachable heights depend on the player's basic skill for `state`, and the reachable distance depends
    // on his basic skill for eRebound.
    static bool InReboundRange(const Player& player, const SkillInstance* skill, PlayerStateType state);
    static RangeValue GetHeightRange(const Player& player, const SkillInstance* skill);
    static RangeValue GetDefaultHeightRange(const Player& player, PlayerStateType state);
    static IM::Number GetMaxDist(const Player& player, const SkillInstance* skill);
    static IM::Number GetDefaultMaxDist(const Player& player);
    // Returns the seconds from the start of the clip until the player's hands reach for the ball.
    static IM::Number GetEventTime(const Player& player, const SkillInstance* skill, PlayerStateType state);
    static IM::Number GetDefalutEventTime(const Player& player, PlayerStateType state);
    static Name ParseReboundAction(const Player& player, const SkillInstance& skill, PlayerStateType state);
};

}  // namespace hc
