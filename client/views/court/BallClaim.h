// A player who is about to get a ball, or to block it. The engine decides that when he starts to reach, and carries it
// out at a fixed moment of his clip, wherever hand and ball are then. The views use this to make hand and ball meet.
#pragma once

#include <optional>

#include "stage/maths/Vector.h"

namespace hc {

class PlayerState;
class UBasketball;

struct BallClaim {
    const PlayerState* state;  // the player's state in which he gets or blocks the ball
    float seconds;             // time until the ball is in the player's hand
    Vector3 hand;              // where the player's clip has the ball at that time
    float reach;               // how far the hands may leave the clip to reach the ball, in metres
    bool isOneHanded;
};

// Returns the claim that is due first, or `nullopt`. `before` is the last frame's claim. It stays valid until the
// engine has carried it out, whatever happens to the ball.
std::optional<BallClaim> FindClaim(const UBasketball& ball, const std::optional<BallClaim>& before);

}  // namespace hc
