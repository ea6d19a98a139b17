// Where an object can be touched: a box in its own space. With a widget beside it, it takes that one's rectangle.
#pragma once

#include <optional>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class BoxCollider : public Component {
public:
    Vector3 centre;
    Vector3 size = Vector3::one;
    bool followsWidget = true;

    // How far along the ray it is hit; `direction` says how long one is.
    std::optional<float> Hit(const Vector3& from, const Vector3& direction) const;
};

}  // namespace hc
