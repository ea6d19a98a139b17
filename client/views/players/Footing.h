// Where a figure is seen and which way it faces, frame by frame, while the engine moves its player turn by turn. Both
// run after him: at his own speed, and faster the further behind they are. A figure leaps only where nobody sees it.
//
// A computer defender can't stand at his place. The defensive slide has one speed, on every machine alike, so each turn
// takes him past it and the next one back again. The match keeps that. The figure of whoever turns back stands, until he
// has gone on.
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
    void Leap(Transform& figure);
    // Even in a hurry he is far behind: he hasn't run there.
    bool IsLost(const Transform& figure) const;
    // The engine slides, but the figure stands.
    bool isGuarding() const;

private:
    static constexpr int kLong = 3;  // turns, after which he has gone on

    void NoteStep();
    Vector3 FindPlace(const Vector3& figure) const;
    Vector3 MakeRoom() const;

    const Player& m_player;
    int32_t m_turn = 0;
    Vector3 m_place;  // the engine's, in that turn
    Vector3 m_step;   // to there from the turn before
    int m_turnsSinceBack = kLong;
    bool m_isStanding = false;
    float m_spin = 0;  // degrees a second
};

}  // namespace hc
