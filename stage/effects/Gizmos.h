// Lines that a developer draws into the scene, for one frame each. Whoever has such lines asks `isWanted` first: they
// are off until a tool switches them on.
#pragma once

#include "base/Ref.h"
#include "base/Singleton.h"
#include "stage/maths/Colour.h"

namespace hc {

class Gizmos : public Singleton<Gizmos> {
public:
    bool isWanted = false;

    void DrawLine(const Vector3& from, const Vector3& to, const Colour& colour);
    // From the direction `start` on, by so many degrees about the axis.
    void DrawWireArc(const Vector3& centre, const Vector3& axis, const Vector3& start, float degrees, float radius,
                     const Colour& colour);

private:
    class Lines;
    Ref<Lines> m_lines;
};

}  // namespace hc
