// Where a thing is seen that several others lead in turn: hands, shots, passes and falls have a ball. When another one
// takes over, what is seen goes on from where it was, and is where it belongs a moment later.
#pragma once

#include <optional>

#include "stage/maths/Vector.h"

namespace hc {

class SmoothedPosition {
public:
    // From the next frame on another one leads it.
    void ChangeHands() { m_hasNewLead = true; }
    // A cut: next time it is at once where it belongs.
    void Cut() { m_place.reset(); }
    // Something has stopped it there; it goes on from there.
    void StopAt(const Vector3& place);

    // Once a frame. Gives where it is seen.
    Vector3 Follow(const Vector3& lead, float seconds);
    // It is where it belongs.
    bool isThere() const { return m_left == 0; }

private:
    void BeginWay(const Vector3& from, const Vector3& lead, float seconds);

    std::optional<Vector3> m_place;
    Vector3 m_velocity;
    bool m_hasNewLead = false;
    Vector3 m_behind;    // what was missing when the lead changed
    float m_length = 0;  // seconds in which that is made good
    float m_left = 0;    // of them
};

}  // namespace hc
