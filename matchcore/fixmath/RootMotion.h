// Turns the displacement of a clip's root into movement of whoever plays the clip. Before Reset() the scale is
// zero, so that a clip that was never reset does not move its player.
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

    // Begins a clip. `dirMove` keeps its value.
    void Reset();
    // Moves the target by what the root moved and turned (degrees) since the last call.
    void Apply(const Vector3& curPos, Number curAngle, Number ratio);

    Vector3 scale;
    Vector3 dirMove;  // where the clip's forward leads; zero for the player's facing at the reset

private:
    IRootMotionTarget& m_target;
    Vector3 m_lastPos;
    Number m_lastAngle;
    Quaternion m_initRot;
    Vector3 m_initPos;
};

}  // namespace IM
