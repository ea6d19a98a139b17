// Who will have a ball that he doesn't hold yet, or will block it. The engine settles that as he begins to reach, and
// carries it out at a moment of his clip, wherever hand and ball then are. In the picture they meet.
#pragma once

#include <optional>

#include "stage/maths/Vector.h"

namespace hc {

class PlayerState;
class UBasketball;

struct BallClaim {
    const PlayerState* state;  // the player's, by which he gets it
    float seconds;             // until it is in his hand
    Vector3 hand;              // where his clip has the ball then
    float reach;               // how far his hands leave his clip for it
    bool isOneHanded;
};

// Whoever has had a claim keeps it until the engine has carried it out, whatever happens to the ball.
std::optional<BallClaim> FindClaim(const UBasketball& ball, const std::optional<BallClaim>& before);

}  // namespace hc
