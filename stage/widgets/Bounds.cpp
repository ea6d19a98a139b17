/*
 * Walks down the tree from an object and joins the widgets' rectangles, each mapped into the space
 * of `seenFrom`.
 */
#include "stage/widgets/Bounds.h"

#include "stage/widgets/Panel.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

void Join(std::optional<Rect>& bounds, const SceneObject& object, const Transform& seenFrom, Inactive inactive,
          bool isTop) {
    // The object asked about counts even if it is inactive itself.
    if (!object.activeSelf() && inactive == Inactive::Skip && !isTop) return;
    const Panel* const panel = object.GetComponent<Panel>();
    // The top object's own clip region is ignored, so its content is measured in full.
    const bool isWindow = panel && panel->isClipping() && !isTop;
    const RectComponent* const rectangle =
        isWindow ? panel : static_cast<const RectComponent*>(object.GetComponent<Widget>());
    if (rectangle) {
        const Rect rect = MapRect(rectangle->rect(), object.transform, &seenFrom);
        bounds = bounds ? bounds->Union(rect) : rect;
    }
    // What lies below a clipping panel may reach beyond its region, so it isn't visited.
    if (isWindow) return;
    for (size_t i = 0; i < object.childCount(); ++i) Join(bounds, object.child(i), seenFrom, inactive, false);
}

}  // namespace

std::optional<Rect> BoundsBelow(const SceneObject& object, const Transform& seenFrom, Inactive inactive) {
    std::optional<Rect> bounds;
    Join(bounds, object, seenFrom, inactive, true);
    return bounds;
}

}  // namespace hc
