// The touchable area of an object: a box in the object's space. If the object has a widget and `followsWidget` is set,
// the area is the widget's rectangle instead. While a PressScale makes the object shrink, the area keeps its size, so
// that a finger at the edge stays on it.
#pragma once

#include <optional>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"
#include "stage/widgets/Rect.h"

namespace hc {

class BoxCollider : public Component {
public:
    Vector3 centre;
    Vector3 size = Vector3::one;
    bool followsWidget = true;

    // All colliders that are switched on.
    static const std::vector<BoxCollider*>& All() { return s_all; }

    // The area's front, in the object's space.
    Rect rect() const;
    // Returns where a ray enters the box, as a multiple of `direction`, or nullopt if it misses.
    std::optional<float> Hit(const Vector3& from, const Vector3& direction) const;

protected:
    void OnEnabled() override { s_all.push_back(this); }
    void OnDisabled() override { std::erase(s_all, this); }

private:
    static inline std::vector<BoxCollider*> s_all;
};

}  // namespace hc
