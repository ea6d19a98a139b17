// A player who is about to get a ball, or to block it. The engine decides this when he starts to reach for the ball. At
// a fixed moment of his clip he gets or blocks the ball, however far it is from his hand. The views use this data to
// bring the hand and the ball together.
#pragma once

#include <optional>

#include "stage/maths/Vector.h"

namespace hc {

class PlayerState;
class UBasketball;

struct BallClaim {
    const PlayerState* state;  // the player's state in which he gets or blocks the ball
    float seconds;             // time until the ball is in the player's hand
    Vector3 hand;              // position of the ball in the player's clip after `seconds`
    float reach;               // how far the hands may leave their position in the clip to reach the ball, in metres
    bool isOneHanded;
};

// Returns the claim with the least time left, or `nullopt`. Pass the last frame's result as `before`: that claim counts
// until the engine has carried it out, even if the ball's state no longer confirms it.
std::optional<BallClaim> FindClaim(const UBasketball& ball, const std::optional<BallClaim>& before);

}  // namespace hc
