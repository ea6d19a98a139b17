// What jump shots, layups and dunks have in common: the rate that the shooter's attribute, his skill and the defender
// who disturbs him make, and how the ball leaves the hand.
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
    // What counts at a factors. A place may have no rate of its own.
    struct Factors {
        Name attribute;
        const HedgingHelper* disturbance = nullptr;
        const HedgingValues::Ratio* ratio = nullptr;
    };
    // `area` is where he shoots: he may have run on since he chose the skill, into one that it isn't made for.
    static Factors FactorsFor(ShootSolutionType kind, core::Area area, const SkillAttr* skill,
                              const HedgingValues& hedge);

    // The lines of the log that tell both sides' values begin with `name`, those that tell the outcome with `prefix`.
    // `addition` is to the attribute.
    ShotRate(const Player& shooter, const SkillInstance* skill, ShootSolutionType kind, core::Area area,
             std::string_view name, std::string_view prefix = "", uint32_t addition = 0);

    // `timing` is what the bar adds to a jump shot.
    IM::PrecNumber Disturbed(IM::Number timing = {}) const {
        return (base + timing) * scale * (IM::Number::one - disturb);
    }

    IM::PrecNumber base;  // what the attribute is worth
    IM::Number scale = IM::Number::one;
    IM::Number disturb;  // the share that the first opponent who guards him takes away
    IM::Number side;     // what the skill itself adds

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
