// Lets a player pick up a loose ball that he touches. The ball's height decides which clip he plays.
#pragma once

#include <array>

#include "matchcore/fixmath/Vector3.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class Player;
class UBasketball;

class PickupDetector {
public:
    // Reads the heights of the ball from the player's pick-up clips. His state machine must already exist, because it
    // lists these clips.
    explicit PickupDetector(Player& owner);

    void Update(IM::Number fDeltTime);

    bool m_enable = false;

private:
    bool Touches(const UBasketball& ball, IM::Number fDeltTime, core::AnimType& key) const;
    void PickUp(UBasketball& ball, core::AnimType key);

    Player& m_owner;
    std::array<IM::Number, 4> m_heightLvl{};
};

}  // namespace hc
