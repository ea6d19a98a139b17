// Whether a shot can be blocked from where a player stands: in front of the shooter, or right behind him.
#pragma once

#include "base/EnumNames.h"

namespace hc {

class Player;
class SkillInstance;
class UBasketball;

// Why a block failed. Also called PlayerState_Block::FailReason.
enum class BlockFailReason : int32_t {
    None,
    NoShooter,
    LayupPass,  // the shooter passes instead of finishing his layup
    DunkPass,
    InvalidAngle,
    InvalidDist,
    TooEarly,
    TooLate,
    InvalidBallShotState,  // the ball leaves the shooter too early or too late for the block
    Random,
};
HC_ENUM_NAMES(BlockFailReason, None, NoShooter, LayupPass, DunkPass, InvalidAngle, InvalidDist, TooEarly, TooLate,
              InvalidBallShotState, Random)

struct BlockHelper {
    // Returns who launched the ball, otherwise its holder, otherwise nullptr.
    static Player* ShooterOf(const UBasketball* ball);
    // Returns None if the blocker can reach the shot from where he stands, otherwise the reason: NoShooter,
    // InvalidAngle or InvalidDist.
    static BlockFailReason CheckArea(const UBasketball* ball, const Player& blocker, const SkillInstance* skill);
    static bool BlockAreaFiltering(const UBasketball* ball, const Player& blocker, const SkillInstance* skill) {
        return CheckArea(ball, blocker, skill) == BlockFailReason::None;
    }
    // Returns the first of the player's basic block skills that reaches the shot, or nullptr.
    static SkillInstance* CanBlockInAreaWithCurrentSkills(const Player& player, const UBasketball* ball);
};

}  // namespace hc
