/*
 * Multiplies the alphas of nested rectangles up the chain of parents, and converts rectangles
 * between the spaces of two objects by way of world space.
 */
#include "stage/widgets/Rectangle.h"

#include "stage/objects/SceneObject.h"

namespace hc {

float Rectangle::finalAlpha() const {
    float all = alpha();
    for (const SceneObject* at = object().parent(); at; at = at->parent()) {
        for (size_t i = 0; i < at->componentCount(); ++i) {
            const auto* const rectangle = dynamic_cast<const Rectangle*>(&at->component(i));
            // A disabled rectangle doesn't fade what lies below it.
            if (rectangle && rectangle->enabled()) all *= rectangle->alpha();
        }
    }
    return all;
}

Rect MapRect(const Rect& rect, const Transform& from, const Transform* to) {
    if (&from == to) return rect;
    const Matrix4 toWanted = to ? to->worldToLocal() * from.localToWorld() : from.localToWorld();
    const Vector3 a = toWanted.Point({rect.left, rect.bottom, 0});
    const Vector3 b = toWanted.Point({rect.right, rect.top, 0});
    // A negative scale swaps the mapped edges, so min and max put them back in order.
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

}  // namespace hc
