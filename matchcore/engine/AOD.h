// Rates how well each opponent guards a player: best is one who stands close, between him and the basket. Updated once
// in every late update. Shots, skills and computer players read the rating.
#pragma once

#include <array>

#include "base/EnumNames.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

class Player;

enum class DefenseZone : int32_t { eInvalid, eValid, eBest };
HC_ENUM_NAMES(DefenseZone, eInvalid, eValid, eBest)

class AOD {
public:
    using Zone = DefenseZone;

    explicit AOD(Player& player) : owner(player) {}

    void GameUpdate(IM::Number deltaTime);
    Zone GetStateByPlayer(const Player* other) const;
    // Returns the rating of the owner's direct opponent; eInvalid if he has none.
    Zone m_zone() const;
    // Rates a defender at his current position. `devAngle` and `devDist` are the shares by which the measured angle and
    // distance are reduced, so that a computer player can misjudge them.
    Zone GetStateByPos(const Player* defender, IM::Number devAngle, IM::Number devDist) const;

    IM::Number angle = IM::Number::FromInt(45);  // full angle of the cone towards the basket, in degrees
    Player& owner;

private:
    std::array<Zone, 6> m_zones{};  // indexed by the rated player's index
};

}  // namespace hc
