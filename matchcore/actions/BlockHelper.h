// From where a shot can be blocked: in front of the shooter, or right behind him.
#pragma once

#include "base/EnumNames.h"

namespace hc {

class Player;
class SkillInstance;
class UBasketball;

// PlayerState_Block::FailReason
enum class BlockFailReason : int32_t {
    None,
    NoShooter,
    LayupPass,  // the shooter passes out of it
    DunkPass,
    InvalidAngle,
    InvalidDist,
    TooEarly,
    TooLate,
    InvalidBallShotState,  // the ball is away before the block comes
    Random,
};
HC_ENUM_NAMES(BlockFailReason, None, NoShooter, LayupPass, DunkPass, InvalidAngle, InvalidDist, TooEarly, TooLate,
              InvalidBallShotState, Random)

struct BlockHelper {
    // Who has let the ball go, or still holds it; or none.
    static Player* ShooterOf(const UBasketball* ball);
    // Why not, or None. Without a shooter it is NoShooter.
    static BlockFailReason CheckArea(const UBasketball* ball, const Player& blocker, const SkillInstance* skill);
    static bool BlockAreaFiltering(const UBasketball* ball, const Player& blocker, const SkillInstance* skill) {
        return CheckArea(ball, blocker, skill) == BlockFailReason::None;
    }
    // The first of his basic block skills that reaches; or none.
    static SkillInstance* CanBlockInAreaWithCurrentSkills(const Player& player, const UBasketball* ball);
};

}  // namespace hc
