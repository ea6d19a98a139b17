// Where a figure is seen and which way it faces, frame by frame, while the engine moves its player turn by turn. Both
// run after him: at his own speed, and faster the further behind they are. A figure leaps only where nobody sees it.
//
// Some players can't stand, and the match keeps that. The defensive slide has one speed, on every machine alike, so
// each turn takes a computer past his place and the next one back again. A runner whom a body or a wall stops runs on
// against it, and computers don't hear the whistle that ends an attack. Their figures stand, until they have gone on.
#pragma once

#include <cstdint>

#include "stage/maths/Vector.h"

namespace hc {

class Player;
class Transform;

class Footing {
public:
    explicit Footing(const Player& player) : m_player(player) {}

    // In each frame; he turns that way.
    void Follow(Transform& figure, const Vector3& way, float deltaTime);
    // At once, for when nobody sees it.
    void SnapToPlayer(Transform& figure);
    // Even in a hurry he is far behind: he hasn't run there.
    bool IsLost(const Transform& figure) const;
    // He stands, whatever the engine has his legs do.
    bool isStanding() const { return m_isStanding; }
    // After the whistle. Whoever is in the air comes down first.
    bool hasStopped() const;

private:
    static constexpr int kLong = 3;  // turns, after which he has gone on

    void NoteStep();
    bool isHeldUp() const;
    void Turn(Transform& figure, float heading, float deltaTime);
    Vector3 FindPlace(const Vector3& figure) const;
    Vector3 MakeRoom() const;

    const Player& m_player;
    int32_t m_turn = 0;
    Vector3 m_place;  // the engine's, in that turn
    Vector3 m_step;   // to there from the turn before
    Vector3 m_goal;   // of the figure
    int m_turnsSinceBack = kLong;
    int m_turnsBlocked = 0;
    bool m_isStanding = false;
    float m_spin = 0;  // degrees a second
};

}  // namespace hc
