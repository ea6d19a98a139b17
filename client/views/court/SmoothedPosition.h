// The displayed position of an object that follows a moving target. A ball, for example, follows a hand at first, then
// the trajectory of a shot or a pass, and then the hand of another player. When the object gets a new target, it moves
// there smoothly from its displayed position, and reaches the target a moment later.
#pragma once

#include <optional>

#include "stage/maths/Vector.h"

namespace hc {

class SmoothedPosition {
public:
    // Call this when the object gets a new target, before the next Follow().
    void OnTargetChanged() { m_hasTargetChanged = true; }
    // Makes the next Follow() move the object to its target immediately. Call this when the camera cuts.
    void Cut() { m_place.reset(); }
    // Stops the object at a position. The next Follow() begins to move it from there to its target.
    void StopAt(const Vector3& place);

    // Returns the position to display. Call this once a frame with the target's position, `target`.
    Vector3 Follow(const Vector3& target, float seconds);
    // Returns whether the object has reached its target.
    bool isThere() const { return m_left == 0; }

private:
    void BeginTransition(const Vector3& from, const Vector3& target, float seconds);

    std::optional<Vector3> m_place;
    Vector3 m_velocity;
    bool m_hasTargetChanged = false;
    Vector3 m_behind;    // the object's offset from its new target when it begins to move there
    float m_length = 0;  // seconds in which the offset shrinks to 0
    float m_left = 0;    // seconds left of m_length
};

}  // namespace hc
