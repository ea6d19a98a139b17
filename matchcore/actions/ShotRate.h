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
    // The attribute and the curves that count for a kind of shot in an area. All are empty if the area has no own rate.
    struct Factors {
        Name attribute;
        const HedgingHelper* disturbance = nullptr;
        const HedgingValues::Ratio* ratio = nullptr;
    };
    // `area` is where he shoots. The skill may be made for another area, since he can have run on after he chose it.
    static Factors FactorsFor(ShootSolutionType kind, core::Area area, const SkillAttr* skill,
                              const HedgingValues& hedge);

    // `addition` is added to the attribute. `name` and `prefix` are for the log: lines with both sides' values begin
    // with `name`, lines with results begin with `prefix`.
    ShotRate(const Player& shooter, const SkillInstance* skill, ShootSolutionType kind, core::Area area,
             std::string_view name, std::string_view prefix = "", uint32_t addition = 0);

    // Returns the rate after the defender's disturbance, but without `side`. `timing` is what the timing bar adds.
    IM::PrecNumber Disturbed(IM::Number timing = {}) const {
        return (base + timing) * scale * (IM::Number::one - disturb);
    }

    IM::PrecNumber base;  // rate that the attribute gives
    IM::Number scale = IM::Number::one;
    IM::Number disturb;  // the share that the first opponent who guards him takes away
    IM::Number side;     // what the skill itself adds

    // Returns what the skill itself adds: for `type` 1 to its own rate, for 2 to a block's rate. nullopt for nothing.
    static std::optional<IM::Number> SideEffect(const SkillInstance* skill, int32_t type);

    // Releases the ball. Without a flight, which only a gap in the table can cause, it drops to the floor.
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
