// Lines for developers, drawn into the scene for one frame each. Check `isWanted` before drawing any: it is false until
// a developer tool sets it.
#pragma once

#include "base/Ref.h"
#include "base/Singleton.h"
#include "stage/maths/Colour.h"

namespace hc {

class Gizmos : public Singleton<Gizmos> {
public:
    bool isWanted = false;

    void DrawLine(const Vector3& from, const Vector3& to, const Colour& colour);
    // Draws an arc that starts in the direction `start` and covers `degrees` about `axis`.
    void DrawWireArc(const Vector3& centre, const Vector3& axis, const Vector3& start, float degrees, float radius,
                     const Colour& colour);

private:
    class Lines;
    Ref<Lines> m_lines;
};

}  // namespace hc
