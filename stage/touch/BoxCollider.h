// Where an object can be touched: a box in its own space. With a widget beside it, it takes that one's rectangle.
#pragma once

#include <optional>
#include <vector>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class BoxCollider : public Component {
public:
    Vector3 centre;
    Vector3 size = Vector3::one;
    bool followsWidget = true;

    // All that are switched on.
    static const std::vector<BoxCollider*>& All() { return s_all; }

    // How far along the ray it is hit; `direction` says how long one is.
    std::optional<float> Hit(const Vector3& from, const Vector3& direction) const;

protected:
    void OnEnabled() override { s_all.push_back(this); }
    void OnDisabled() override { std::erase(s_all, this); }

private:
    static inline std::vector<BoxCollider*> s_all;
};

}  // namespace hc
