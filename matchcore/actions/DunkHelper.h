// The success rate of a dunk, and whether the basket is near enough for one.
#pragma once

#include "matchcore/fixmath/PrecNumber.h"

namespace hc {

class Player;
class SkillInstance;

struct DunkHelper {
    // Returns the success rate of a dunk from where the player stands, with his pending skill.
    static IM::PrecNumber CalcDunkRate(Player& player);
    static bool InDunkRange(const Player& player, const SkillInstance* skill);
};

}  // namespace hc
