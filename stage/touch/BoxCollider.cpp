#include "stage/touch/BoxCollider.h"

#include <cmath>

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Widget.h"

namespace hc {

Rect BoxCollider::rect() const {
    const Widget* const widget = followsWidget ? object().GetComponent<Widget>() : nullptr;
    return widget ? widget->rect() : Rect::Around({centre.x, centre.y}, {size.x, size.y});
}

std::optional<float> BoxCollider::Hit(const Vector3& from, const Vector3& direction) const {
    Vector3 middle = centre;
    Vector3 half = size * 0.5f;
    if (const Widget* const widget = followsWidget ? object().GetComponent<Widget>() : nullptr) {
        const Rect rect = widget->rect();
        middle = {rect.centre().x, rect.centre().y, 0};
        half = {rect.width() / 2, rect.height() / 2, 0};
    }
    const Matrix4 toLocal = transform().worldToLocal();
    const auto* const shrinking = object().GetComponent<PressScale>();
    const float scale = shrinking ? shrinking->scale() : 1;
    const Vector3 start = toLocal.Point(from) * scale - middle;
    const Vector3 way = toLocal.Direction(direction) * scale;
    // The ray is inside the box where it is between all three pairs of its sides.
    float enters = 0, leaves = 1e9f;
    const auto cross = [&](float at, float step, float reach) {
        if (std::abs(step) < 1e-9f) {
            if (std::abs(at) > reach) leaves = -1;
            return;
        }
        const float a = (-reach - at) / step, b = (reach - at) / step;
        enters = std::max(enters, std::min(a, b));
        leaves = std::min(leaves, std::max(a, b));
    };
    cross(start.x, way.x, half.x);
    cross(start.y, way.y, half.y);
    cross(start.z, way.z, half.z);
    // The tolerance is for widgets: their box is flat, so a ray enters and leaves it at the same point.
    if (enters > leaves + 1e-5f) return std::nullopt;
    return enters;
}

}  // namespace hc
