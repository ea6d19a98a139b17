// From where the ball can be stolen. A skill reaches from the front, from behind, or both.
#pragma once

#include "matchcore/fixmath/Vector3.h"

namespace hc {

class Player;
class SkillInstance;
class UBasketball;

struct StealHelper {
    // Whether the skill reaches at all from the side of the holder on which the stealer stands.
    static bool StealAngleFilter(const UBasketball* ball, const Player& stealer, const SkillInstance* skill);

    static IM::Number GetStealDist(const Player& stealer, const SkillInstance* skill);
    static IM::Number GetBackStealDist(const Player& stealer, const SkillInstance* skill);
    static bool IsUseBackStealSkill(const Player& stealer, const SkillInstance* skill) {
        return GetBackStealDist(stealer, skill) > IM::Number::zero;
    }
    // Both tell the screen when he is near, but not near enough, or on the wrong side.
    static bool InStealPosition(Player& player, const UBasketball& ball, const SkillInstance* skill);
    static bool InSuitablePostion(Player& player, const UBasketball& ball, IM::Number distThreshold, bool isBackSteal);
    // Where a stealer should go, inside the court.
    static IM::Vector3 GetStealPosition(const Player& stealer, const Player& stealTarget, const SkillInstance* skill);
};

}  // namespace hc
