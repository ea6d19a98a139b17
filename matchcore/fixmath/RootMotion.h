// Root motion: moves a player as the root node of his animation clip moves. Until Reset() is called for the first time,
// `scale` is zero, and the player stays where he is.
#pragma once

#include "matchcore/fixmath/Quaternion.h"

namespace IM {

class IRootMotionTarget {
public:
    virtual ~IRootMotionTarget() = default;
    virtual void ResetRoot() = 0;
    virtual void Apply(const Vector3& movement, const Quaternion& rotation) = 0;
    virtual Quaternion GetInitialRotation() = 0;
    virtual Vector3 GetInitialPosition() = 0;
};

class RootMotion {
public:
    explicit RootMotion(IRootMotionTarget& target) : m_target(target) {}

    // Call this when an animation clip begins. Doesn't change `dirMove`.
    void Reset();
    // Moves and turns the target as much as the root node has moved and turned since the last call. `curPos` and
    // `curAngle` (degrees) are the root node's position and angle in the clip. `ratio` scales the movement.
    void Apply(const Vector3& curPos, Number curAngle, Number ratio);

    Vector3 scale;
    Vector3 dirMove;  // direction of the clip's forward movement; if zero, the one that the player faced at Reset()

private:
    IRootMotionTarget& m_target;
    Vector3 m_lastPos;
    Number m_lastAngle;
    Quaternion m_initRot;
    Vector3 m_initPos;
};

}  // namespace IM
