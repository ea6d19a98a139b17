// What jump shots, layups and dunks have in common: how the shooter's attribute, his skill and the defender who
// disturbs him make up the success rate, and how the ball leaves the hand.
#pragma once

#include <optional>
#include <string_view>

#include "base/Name.h"
#include "matchcore/config/HedgingValues.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class Player;
class ShootSolution;
class SkillInstance;
enum class ShootSolutionType : int32_t;
struct SkillAttr;

struct ShotRate {
    // The attribute and the curves that affect a kind of shot from an area. All are empty if no attribute affects it.
    struct Factors {
        Name attribute;
        const HedgingHelper* disturbance = nullptr;
        const HedgingValues::Ratio* ratio = nullptr;
    };
    // `area` is where the shooter stands. His skill may be for another area, because he may have moved since he chose
    // it.
    static Factors FactorsFor(ShootSolutionType kind, core::Area area, const SkillAttr* skill,
                              const HedgingValues& hedge);

    // `addition` is added to the attribute. `name` and `prefix` are only for the log: lines that show the players'
    // values begin with `name`, and lines that show how much the defender disturbs the shot begin with `prefix`.
    ShotRate(const Player& shooter, const SkillInstance* skill, ShootSolutionType kind, core::Area area,
             std::string_view name, std::string_view prefix = "", uint32_t addition = 0);

    // Returns the rate after the defender's disturbance, but without `side`. `timing` is what the timing bar adds.
    IM::PrecNumber Disturbed(IM::Number timing = {}) const {
        return (base + timing) * scale * (IM::Number::one - disturb);
    }

    IM::PrecNumber base;  // the success rate from the attribute alone
    IM::Number scale = IM::Number::one;
    IM::Number disturb;  // share by which the defender, Player::GetDefender(), lowers the rate
    IM::Number side;     // what the skill itself adds to the rate

    // Returns what the skill itself adds to a success rate; nullopt if it has no such effect. `type` is 1 for a shot
    // with this skill, and 2 for a block with it.
    static std::optional<IM::Number> SkillBonus(const SkillInstance* skill, int32_t type);

    // Releases the ball onto `flight`. If that is nullptr, because the table of flights has a gap, the ball drops to
    // the floor.
    static void Release(Player& shooter, core::Area area, bool isLayup, const ShootSolution* flight,
                        SkillInstance* skill);
};

// The talent that knocks down opponents who stand close when the player releases a shot near the basket.
struct ShootHitFallDownHelper {
    static void ShootHitCheck(Player& player);
    // Whether the player's talent knocks this opponent down. If the talent's row in the table sets no conditions, it
    // always does. Otherwise the opponent must be within the distance and the angles from that row, and a random number
    // decides. The function draws two random numbers and uses the second. Don't remove the first: all later random
    // numbers of the match would change.
    static bool MatchConditon(const Player* player, const Player* oppo);
};

}  // namespace hc
