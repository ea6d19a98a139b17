// What jump shots, layups and dunks have in common: the defender who disturbs the shooter, what he takes away from the
// rate, and how the ball leaves the hand.
#pragma once

#include <optional>
#include <string_view>

#include "matchcore/config/HedgingValues.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class Player;
class ShootSolution;
class SkillInstance;

struct ShotRate {
    // How the lines of the log begin: each kind of shot has its own.
    struct LogTexts {
        std::string_view disturb, antiDisturb, zone, result;
    };

    // The first opponent, in team order, who guards the shooter; or none.
    static Player* FindDisturber(const Player& shooter);
    // The share of the rate that he takes away. Without a curve, or without a disturber, nothing.
    static IM::Number DisturbFactor(const Player& shooter, const Player* disturber, const HedgingHelper* curve,
                                    const LogTexts& texts);
    // What the skill itself adds; `type` 1 for its own rate, 2 for the rate of a block. None when it adds nothing.
    static std::optional<IM::Number> SideEffect(const SkillInstance* skill, int32_t type);

    // The ball leaves the hand. Without a flight, which only a hole in the table can cause, it drops to the floor.
    static void Release(Player& shooter, core::Area area, bool isLayup, const ShootSolution* flight,
                        SkillInstance* skill);
};

// The talent that knocks down opponents who are near when a shot from near is released.
struct ShootHitFallDownHelper {
    static void ShootHitCheck(Player& player);
    // Draws twice when the opponent stands right for it; the first value is not used.
    static bool MatchConditon(const Player* player, const Player* oppo);
};

}  // namespace hc
