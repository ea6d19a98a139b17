// How well each opponent guards a player: close, and between him and the basket, is best. Rated once in every late
// update; shots, skills and computer players read it.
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
    // The rating of the owner's own opponent.
    Zone m_zone() const;
    // The deviations make the distance and the angle smaller: a computer player may misjudge.
    Zone GetStateByPos(const Player* defender, IM::Number devAngle, IM::Number devDist) const;

    IM::Number angle = IM::Number::FromInt(45);  // degrees, the whole cone towards the basket
    Player& owner;

private:
    std::array<Zone, 6> m_zones{};  // by the rated player's index
};

}  // namespace hc
