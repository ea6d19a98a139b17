// Contact between players: the strength contest when somebody runs into another, the start of a screen, and the
// sideways step that leads around a player in the way.
#pragma once

#include <array>

#include "matchcore/fixmath/Vector3.h"

namespace hc {

class Player;

class PlayerCollider {
public:
    explicit PlayerCollider(Player& owner);

    void Update(IM::Number fDeltaTime);

private:
    void Contest(Player& other);

    Player& m_owner;
    IM::Number myRadius;
    std::array<bool, 6> m_isTouching{};  // whether contact with another player still lasts, by his index
};

class PlayerMoveCollider {
public:
    static constexpr IM::Number MIN_DIST = IM::Number::Parts(0, 800);

    explicit PlayerMoveCollider(Player& owner) : m_owner(owner) {}

    // Returns `deltaMove`, or a sideways step to replace it if another player is in the way.
    IM::Vector3 AdjustDeltaMove(const IM::Vector3& deltaMove) const;

    bool enabled = true;

private:
    Player& m_owner;
};

}  // namespace hc
