// Moves and turns a player's displayed model, the figure, in each frame. The engine moves the player only once a turn.
// The figure chases him at his own speed, or faster if it is far behind. It jumps only when nobody can see it.
//
// In the engine, some players can't stand still. This must not be changed, because all clients have to compute the same
// match. The defensive slide has a fixed speed, so a computer player passes his goal in one turn, and goes back in the
// next. A runner who is blocked by another player or a wall keeps running against it. Computer players also keep
// running after the whistle that ends an attack. In all these cases the figure stands still until the player has really
// moved on.
#pragma once

#include <cstdint>

#include "stage/maths/Vector.h"

namespace hc {

class Player;
class Transform;

class Footing {
public:
    explicit Footing(const Player& player) : m_player(player) {}

    // Moves the figure for one frame, and turns it towards `way`.
    void Follow(Transform& figure, const Vector3& way, float deltaTime);
    // Moves the figure to the player immediately. Call this only when nobody can see it.
    void SnapToPlayer(Transform& figure);
    // Returns whether the figure is too far behind. Then the engine has moved the player directly, since he can't run
    // so fast.
    bool IsLost(const Transform& figure) const;
    // Returns whether the figure stands still, even if the engine's player runs or slides.
    bool isStanding() const { return m_isStanding; }
    // Returns whether the figure must stop because an attack has ended. A player in the air lands first.
    bool hasStopped() const;

private:
    static constexpr int kLong = 3;  // number of turns for which a reversal of the player's direction counts

    void NoteStep();
    bool isHeldUp() const;
    void Turn(Transform& figure, float heading, float deltaTime);
    Vector3 FindPlace(const Vector3& figure) const;
    Vector3 MakeRoom() const;

    const Player& m_player;
    int32_t m_turn = 0;
    Vector3 m_place;  // the player's position in turn m_turn
    Vector3 m_step;   // the player's movement since the turn before
    Vector3 m_goal;   // position to which the figure moves
    int m_turnsSinceBack = kLong;
    int m_turnsBlocked = 0;
    bool m_isStanding = false;
    float m_spin = 0;  // degrees a second
};

}  // namespace hc
