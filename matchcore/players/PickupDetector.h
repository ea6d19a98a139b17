// Notices when a player touches a loose ball, and how high it is: that decides how he picks it up.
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
    // Measures his pick-up clips, so those must be there.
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
