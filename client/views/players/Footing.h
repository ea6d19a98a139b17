// Where a figure is seen, frame by frame, while the engine moves its player turn by turn: it runs after him at his own
// speed.
//
// A computer defender can't stand at his place. The defensive slide has one speed, on every machine alike, so each turn
// takes him past it and the next one back again. The match keeps that. His figure stands from where he first turned
// back, until his place is elsewhere or he does something else.
#pragma once

#include <cstdint>

#include "stage/maths/Vector.h"

namespace hc {

class Player;

class Footing {
public:
    explicit Footing(const Player& player) : m_player(player) {}

    // In each frame: from where the figure is to where it is seen now.
    Vector3 Follow(const Vector3& figure, float deltaTime);
    // He has been placed. One who stands there, but for a slide, stays where he is seen.
    bool Keeps(const Vector3& figure) const { return m_isStanding && IsNear(figure); }
    // The engine slides, but the figure stands.
    bool isGuarding() const;

private:
    void NoteStep();
    bool MayStand(const Vector3& figure) const;
    bool IsNear(const Vector3& place) const;

    const Player& m_player;
    int32_t m_turn = 0;
    Vector3 m_place;  // the engine's, in that turn
    Vector3 m_step;   // to there from the turn before
    bool m_hasTurnedBack = false;
    bool m_isStanding = false;
    bool m_isLate = false;  // he has gone on, and the figure is still coming
};

}  // namespace hc
