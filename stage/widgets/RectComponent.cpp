#include "stage/widgets/RectComponent.h"

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

// Returns the matrix from one object's space to another's. It multiplies from parent to parent if `to` is above `from`,
// because a detour through world space would cause rounding errors.
Matrix4 WayTo(const Transform* to, const Transform& from) {
    Matrix4 way;
    for (const SceneObject* at = &from.object(); at; at = at->parent()) {
        const Transform& place = at->transform;
        if (&place == to) return way;
        way = Matrix4::Compose(place.localPosition(), place.localRotation(), place.localScale()) * way;
    }
    return to ? to->worldToLocal() * way : way;
}

}  // namespace

float RectComponent::finalAlpha() const {
    float all = alpha();
    for (const SceneObject* at = object().parent(); at; at = at->parent()) {
        for (size_t i = 0; i < at->componentCount(); ++i) {
            const auto* const rectangle = dynamic_cast<const RectComponent*>(&at->component(i));
            if (rectangle && rectangle->enabled()) all *= rectangle->alpha();
        }
    }
    return all;
}

RectComponent* RectComponentOf(const SceneObject& object) {
    Widget* const widget = object.GetComponent<Widget>();
    return widget ? widget : object.GetComponent<RectComponent>();
}

Rect MapRect(const Rect& rect, const Transform& from, const Transform* to) {
    if (&from == to) return rect;
    const Matrix4 toWanted = WayTo(to, from);
    const Vector3 a = toWanted.Point({rect.left, rect.bottom, 0});
    const Vector3 b = toWanted.Point({rect.right, rect.top, 0});
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
}

}  // namespace hc
