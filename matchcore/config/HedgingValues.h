// The values of HedgingConfig that the match engine uses, read once and kept as fields.
#pragma once

#include "matchcore/config/HedgingHelper.h"
#include "matchcore/fixmath/PrecNumber.h"

namespace hc {

struct HedgingValues {
    // Turns an attribute into the success rate of a shot: attribute * multiply + add.
    struct Ratio {
        Ratio(const HedgingConfig& table, std::string_view function);
        IM::PrecNumber multiply, add;
    };

    // Turns an attribute and the attribute "jump" into a distance or a height.
    struct Reach {
        Reach(const HedgingConfig& table, std::string_view skill);
        IM::Number Calc(IM::Number attribute, IM::Number jump) const {
            return attribute * multiply * rate + jump * jumpMultiply * jumpRate + add;
        }
        IM::Number add, multiply, rate;
        IM::Number jumpMultiply, jumpRate;
    };

    // Mixes two attributes into one value for a contest.
    struct Mix {
        Mix(const HedgingConfig& table, std::string_view contest, std::string_view mainRate, std::string_view sideRate);
        IM::Number Calc(IM::Number mainValue, IM::Number sideValue) const {
            return mainValue * main + sideValue * side;
        }
        IM::Number main, side;
    };

    explicit HedgingValues(const HedgingConfig& table);

    HedgingHelper collide, crossOverToCollide, crossOver, pickAndRoll, backToBack, steal, pass, alleyoop;
    HedgingHelper boxout, boxoutFalldown, boxoutTurnRound;

    // Curves for how much a defender lowers the rate of a shot.
    HedgingHelper shootNear, shootMiddle, shootFar, layupNear, layupMiddle, dunkNear, dunkMiddle;
    HedgingHelper shootHitFallDown;  // chance that a shooter with the talent of this name makes a defender fall
    IM::Number yellowDisturbFactor;  // for a defender in DefenseZone::eValid
    IM::Number greenDisturbFactor;   // for a defender in DefenseZone::eBest

    // Curves for blocks. "Spec" means a shot from under the basket.
    HedgingHelper blockShootNear, blockShootMiddle, blockShootFar, blockShootSpec;
    HedgingHelper blockLayupNear, blockLayupMiddle, blockLayupSpec;
    HedgingHelper blockDunkNear, blockDunkMiddle, blockDunkSpec;

    Ratio shootNearRatio, shootMiddleRatio, shootFarRatio, layupNearRatio, layupMiddleRatio, dunkNearRatio,
        dunkMiddleRatio;

    Mix disturb;           // mixes the attributes disturb and strength
    Mix antiDisturb;       // mixes anti_disturb and strength
    Mix block;             // mixes the attributes block and jump
    Mix antiBlock;         // mixes anti_disturb and jump
    Mix crossOverDefense;  // mixes the attributes disturb and steal
    Reach layupDistance, dunkDistance, blockDistance, reboundDistance, reboundHeight;

    IM::Number reboundMin;  // height of the lowest ball that can be rebounded
    IM::Number rushFactor;  // speed of a rush, as a multiple of the running speed
};

}  // namespace hc
