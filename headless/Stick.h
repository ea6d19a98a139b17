// The stick in a person's hand, as a turn carries it.
#pragma once

#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/Directions.h"

namespace hc {

class Player;

// What moves a player in a direction, 0 to 22: in steps of 15 degrees, clockwise from the basket. The stick's first
// direction means none, so the others stand one further on.
constexpr InputDirection Stick(int direction) {
    return InputDirection{direction + 1};
}
// Towards a point on the court.
InputDirection StickTowards(const Player& player, const IM::Vector3& point);

}  // namespace hc
