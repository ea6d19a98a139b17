// The success rate of a dunk, and whether the basket is near enough for one.
#pragma once

#include "matchcore/fixmath/PrecNumber.h"

namespace hc {

class Player;
class SkillInstance;

struct DunkHelper {
    // Returns the rate of the player's pending skill, from where he stands.
    static IM::PrecNumber CalcDunkRate(Player& player);
    static bool InDunkRange(const Player& player, const SkillInstance* skill);
};

}  // namespace hc
