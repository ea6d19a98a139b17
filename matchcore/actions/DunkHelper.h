// The rate of a dunk, and whether the basket is near enough for one.
#pragma once

#include "matchcore/fixmath/PrecNumber.h"

namespace hc {

class Player;
class SkillInstance;

struct DunkHelper {
    // Of the player's pending skill, at his present place.
    static IM::PrecNumber CalcDunkRate(Player& player);
    static bool InDunkRange(const Player& player, const SkillInstance* skill);
};

}  // namespace hc
