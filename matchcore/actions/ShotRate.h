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
    // `area` is where he shoots. The skill may be made for another area, since he can have run on after he chose it.
    static Factors FactorsFor(ShootSolutionType kind, core::Area area, const SkillAttr* skill,
                              const HedgingValues& hedge);

    // `addition` is added to the attribute. The texts are for the log: `name` begins lines with attributes, `prefix`
    // lines with results.
    ShotRate(const Player& shooter, const SkillInstance* skill, ShootSolutionType kind, core::Area area,
             std::string_view name, std::string_view prefix = "", uint32_t addition = 0);

    // Returns the rate after the defender's disturbance, but without `side`. `timing` is what the timing bar adds.
    IM::PrecNumber Disturbed(IM::Number timing = {}) const {
        return (base + timing) * scale * (IM::Number::one - disturb);
    }

    IM::PrecNumber base;  // the success rate from the attribute alone
    IM::Number scale = IM::Number::one;
    IM::Number disturb;  // share by which the first opponent who guards him lowers the rate
    IM::Number side;     // what the skill itself adds to the rate

    // Returns what the skill itself adds to a success rate, or nullopt. `type` is 1 for a shot with this skill, and 2
    // for a block with it.
    static std::optional<IM::Number> SideEffect(const SkillInstance* skill, int32_t type);

    // Releases the ball onto `flight`. If that is nullptr, because the table of flights has a gap, the ball drops to
    // the floor.
    static void Release(Player& shooter, core::Area area, bool isLayup, const ShootSolution* flight,
                        SkillInstance* skill);
};

// The talent that knocks down opponents who stand close when the player releases a shot near the basket.
struct ShootHitFallDownHelper {
    static void ShootHitCheck(Player& player);
    // Whether the talent knocks the opponent down. If it has conditions, and the opponent stands where they are met,
    // draws two random numbers, and uses the second.
    static bool MatchConditon(const Player* player, const Player* oppo);
};

}  // namespace hc
