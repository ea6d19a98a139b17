// Where a player must stand to steal the ball. A skill works from the front of its holder, from behind, or both.
#pragma once

#include "matchcore/fixmath/Vector3.h"

namespace hc {

class Player;
class SkillInstance;
class UBasketball;

struct StealHelper {
    // Whether the skill can steal from the side of the holder, front or back, on which the stealer stands.
    static bool StealAngleFilter(const UBasketball* ball, const Player& stealer, const SkillInstance* skill);

    static IM::Number GetStealDist(const Player& stealer, const SkillInstance* skill);
    static IM::Number GetBackStealDist(const Player& stealer, const SkillInstance* skill);
    static bool IsUseBackStealSkill(const Player& stealer, const SkillInstance* skill) {
        return GetBackStealDist(stealer, skill) > IM::Number::zero;
    }
    // Whether the player stands where he can steal the ball. If he is near, but too far away or on the wrong side, both
    // functions notify the listeners.
    static bool InStealPosition(Player& player, const UBasketball& ball, const SkillInstance* skill);
    static bool InSuitablePostion(Player& player, const UBasketball& ball, IM::Number distThreshold, bool isBackSteal);
    // Where a stealer should go, inside the court.
    static IM::Vector3 GetStealPosition(const Player& stealer, const Player& stealTarget, const SkillInstance* skill);
};

}  // namespace hc
