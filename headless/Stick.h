// Creates the stick inputs of simulated persons, in the form that a turn contains.
#pragma once

#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/Directions.h"

namespace hc {

class Player;

// Returns the input for moving in a direction from 0 to 22. Directions are steps of 15 degrees, clockwise from straight
// ahead, which is towards the baseline behind the basket. The input's number is `direction` + 1, since 0 means no
// movement. There is no input for direction 23, since the number 24 means no movement, too.
constexpr InputDirection Stick(int direction) {
    return InputDirection{direction + 1};
}
// Returns the input that moves a player towards a point on the court.
InputDirection StickTowards(const Player& player, const IM::Vector3& point);

}  // namespace hc
