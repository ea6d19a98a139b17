// Moves and rotates a player's displayed model, the figure, in each frame. The match engine moves the player himself
// only once per simulation step (a turn). The figure chases him at his own speed, or faster if it is far behind. It is
// moved to him directly only when nobody can see it.
//
// In the engine, some players can't stand still. This must not be changed, because all clients have to compute the same
// match. The defensive slide has a fixed speed, so a computer player overshoots his target position in one step, and
// goes back in the next. A runner who is blocked by another player or a wall keeps running against it. Computer players
// also keep running after the whistle that ends an attack. In all these cases the figure stands still until the player
// has really moved on.
#pragma once

#include <cstdint>

#include "stage/maths/Vector.h"

namespace hc {

class Player;
class Transform;

class Footing {
public:
    explicit Footing(const Player& player) : m_player(player) {}

    // Moves the player's displayed model, `figure`, for one frame, and rotates it towards the direction `way`.
    void Follow(Transform& figure, const Vector3& way, float deltaTime);
    // Moves the displayed model to the engine's player immediately. Call this only when nobody can see it.
    void SnapToPlayer(Transform& figure);
    // Returns whether the displayed model is so far behind the engine's player that he can't have run there. So the
    // engine has moved him directly to a new position.
    bool IsTooFarBehind(const Transform& figure) const;
    // Returns whether the displayed model is kept still, either because the engine's player runs or slides without
    // making progress, or because an attack has ended.
    bool isStanding() const { return m_isStanding; }
    // Returns whether the displayed model must stand still because an attack has ended. False until the player has
    // finished an action such as a jump.
    bool hasStopped() const;

private:
    // For this many simulation steps after the player has reversed his direction, his displayed model hardly moves.
    static constexpr int kReversalTurns = 3;

    void NoteStep();
    bool isStuck() const;
    void Turn(Transform& figure, float heading, float deltaTime);
    Vector3 FindPlace(const Vector3& figure) const;
    Vector3 SeparationOffset() const;

    const Player& m_player;
    int32_t m_turn = 0;
    Vector3 m_place;   // the player's position in simulation step m_turn
    Vector3 m_step;    // the player's movement since the previous simulation step
    Vector3 m_target;  // position to which the displayed model moves
    int m_turnsSinceReversal = kReversalTurns;
    int m_turnsBlocked = 0;
    bool m_isStanding = false;
    float m_spin = 0;  // degrees a second
};

}  // namespace hc
