// Where a player must stand to steal the ball. Depending on his skill, that is in front of the ball's holder, behind
// him, or either.
#pragma once

#include "matchcore/fixmath/Vector3.h"

namespace hc {

class Player;
class SkillInstance;
class UBasketball;

struct StealHelper {
    // Whether the skill works on the side where the stealer stands: in front of the ball's holder, or behind him.
    static bool StealAngleFilter(const UBasketball* ball, const Player& stealer, const SkillInstance* skill);

    static IM::Number GetStealDist(const Player& stealer, const SkillInstance* skill);
    static IM::Number GetBackStealDist(const Player& stealer, const SkillInstance* skill);
    static bool IsUseBackStealSkill(const Player& stealer, const SkillInstance* skill) {
        return GetBackStealDist(stealer, skill) > IM::Number::zero;
    }
    // These return whether the player stands where he can steal the ball. If he is near, but out of reach or on the
    // wrong side, they notify the match's listeners.
    static bool InStealPosition(Player& player, const UBasketball& ball, const SkillInstance* skill);
    static bool InSuitablePostion(Player& player, const UBasketball& ball, IM::Number distThreshold, bool isBackSteal);
    // Returns the position from which to steal the ball. It is always inside the court.
    static IM::Vector3 GetStealPosition(const Player& stealer, const Player& stealTarget, const SkillInstance* skill);
};

}  // namespace hc
