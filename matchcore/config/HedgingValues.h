// What play reads of the hedging table, under one name each: read once, then only fields.
#pragma once

#include "matchcore/config/HedgingHelper.h"
#include "matchcore/fixmath/PrecNumber.h"

namespace hc {

struct HedgingValues {
    // An attribute becomes the rate of a shot: attribute * multiply + add.
    struct Ratio {
        Ratio(const HedgingConfig& table, std::string_view function);
        IM::PrecNumber multiply, add;
    };

    // An attribute and the jump become a distance or a height.
    struct Reach {
        Reach(const HedgingConfig& table, std::string_view skill);
        IM::Number Calc(IM::Number attribute, IM::Number jump) const {
            return attribute * multiply * rate + jump * jumpMultiply * jumpRate + add;
        }
        IM::Number add, multiply, rate;
        IM::Number jumpMultiply, jumpRate;
    };

    // Two attributes become one value of a contest.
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

    // How much a defender takes away from a shot.
    HedgingHelper shootNear, shootMiddle, shootFar, layupNear, layupMiddle, dunkNear, dunkMiddle;
    HedgingHelper shootHitFallDown;
    IM::Number yellowDisturbFactor;  // of a defender who is near
    IM::Number greenDisturbFactor;   // of one who stands right

    // "Spec": under the basket.
    HedgingHelper blockShootNear, blockShootMiddle, blockShootFar, blockShootSpec;
    HedgingHelper blockLayupNear, blockLayupMiddle, blockLayupSpec;
    HedgingHelper blockDunkNear, blockDunkMiddle, blockDunkSpec;

    Ratio shootNearRatio, shootMiddleRatio, shootFarRatio, layupNearRatio, layupMiddleRatio, dunkNearRatio,
        dunkMiddleRatio;

    Mix disturb;           // disturb and strength
    Mix antiDisturb;       // anti_disturb and strength
    Mix block;             // block and jump
    Mix antiBlock;         // anti_disturb and jump
    Mix crossOverDefense;  // disturb and steal
    Reach layupDistance, dunkDistance, blockDistance, reboundDistance, reboundHeight;

    IM::Number reboundMin;  // the lowest ball that can still be rebounded
    IM::Number rushFactor;  // how much faster than running
};

}  // namespace hc
