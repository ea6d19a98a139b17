// Rates how well each opponent guards a player: eBest if the opponent stands close to him, on the side towards the
// basket. The ratings are updated in every late update. Shots, skills and computer players read them.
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
    // Returns the rating of the owner's direct opponent (m_defenseTarget); eInvalid if there is none.
    Zone m_zone() const;
    // Rates a defender by his current position. `devAngle` and `devDist` are the fractions (0 to 1) by which the
    // measured angle and distance are reduced first, so that a computer player misjudges them. At present, both are
    // always 0.
    Zone GetStateByPos(const Player* defender, IM::Number devAngle, IM::Number devDist) const;

    IM::Number angle = IM::Number::FromInt(45);  // full angle of the cone towards the basket, in degrees
    Player& owner;

private:
    std::array<Zone, 6> m_zones{};  // ratings of the opponents, by player index
};

}  // namespace hc
