// Moves and turns a player's figure in each frame, while the engine moves the player only once a turn. The figure
// chases the player: at his own speed, and faster the further it is behind. It jumps only where nobody sees it.
//
// Some players of the engine can't stand still, and that must stay so, because all clients compute the same match. The
// defensive slide has a fixed speed, so one turn takes a computer player past his place, and the next one back again. A
// runner who is stopped by a body or a wall runs on against it. Computer players also run on after the whistle that
// ends an attack. In all these cases the figure stands, until the player has really moved on.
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
    // Moves the figure to the player at once, for when nobody sees it.
    void SnapToPlayer(Transform& figure);
    // Whether the figure is so far behind that the player can't have run there, but was placed there.
    bool IsLost(const Transform& figure) const;
    // Whether the figure stands, even if the engine's player runs or slides.
    bool isStanding() const { return m_isStanding; }
    // Whether the figure stops because an attack has ended. A player in the air comes down first.
    bool hasStopped() const;

private:
    static constexpr int kLong = 3;  // turns after which a player who has turned back counts as moving on

    void NoteStep();
    bool isHeldUp() const;
    void Turn(Transform& figure, float heading, float deltaTime);
    Vector3 FindPlace(const Vector3& figure) const;
    Vector3 MakeRoom() const;

    const Player& m_player;
    int32_t m_turn = 0;
    Vector3 m_place;  // the player's position in turn m_turn
    Vector3 m_step;   // the player's movement since the turn before
    Vector3 m_goal;   // where the figure is heading
    int m_turnsSinceBack = kLong;
    int m_turnsBlocked = 0;
    bool m_isStanding = false;
    float m_spin = 0;  // degrees a second
};

}  // namespace hc
