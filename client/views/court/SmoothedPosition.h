// The displayed position of an object that follows several sources one after the other, as a ball follows a hand, a
// shot, a pass and a fall. When the source changes, the object doesn't jump: it goes on from where it was seen, and
// reaches the new source a moment later.
#pragma once

#include <optional>

#include "stage/maths/Vector.h"

namespace hc {

class SmoothedPosition {
public:
    // Call this when the source changes, before the next Follow().
    void ChangeHands() { m_hasNewLead = true; }
    // The next Follow() moves the object to its source immediately. Call this when the camera cuts.
    void Cut() { m_place.reset(); }
    // Stops the object at a position. From there it goes on to its next source.
    void StopAt(const Vector3& place);

    // Returns the position to display. Call this once a frame with the position of the source, `lead`.
    Vector3 Follow(const Vector3& lead, float seconds);
    // Returns whether the object has reached its source.
    bool isThere() const { return m_left == 0; }

private:
    void BeginWay(const Vector3& from, const Vector3& lead, float seconds);

    std::optional<Vector3> m_place;
    Vector3 m_velocity;
    bool m_hasNewLead = false;
    Vector3 m_behind;    // offset from the new source at the moment of the change
    float m_length = 0;  // seconds in which the offset shrinks to 0
    float m_left = 0;    // seconds left of m_length
};

}  // namespace hc
