/*
 * Walks the objects below a UI root, parents before children, and writes a line for each active
 * rectangle it meets. Positions are mapped into the root's space and taken relative to its lower
 * left corner, so they don't depend on where the root lies in the scene.
 */
#include "stage/widgets/LayoutDump.h"

#include <cmath>

#include "base/Format.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/UIRoot.h"

namespace hc {

namespace {

void Add(std::string& text, const SceneObject& object, const UIRoot& root, size_t indent) {
    if (!object.activeInHierarchy()) return;
    bool isShown = false;
    for (const RectComponent* rectangle : object.GetComponents<RectComponent>()) {
        if (!rectangle->isOn()) continue;
        const Vector2 corner = {root.rect().left, root.rect().bottom};
        const Rect rect = MapRect(rectangle->rect(), object.transform, &root.transform()).Moved(-corner);
        // Whole numbers keep tiny float differences out of the text, which tests may compare.
        const auto whole = [](float number) { return static_cast<int>(std::lround(number)); };
        text += std::string(indent * 4, ' ') + object.name;
        text += Format(": {0} {1} {2} {3}", whole(rect.left), whole(rect.bottom), whole(rect.width()),
                       whole(rect.height()));
        if (const auto* const panel = dynamic_cast<const Panel*>(rectangle))
            text += Format(", panel {0}", panel->depth);
        if (const auto* const widget = dynamic_cast<const Widget*>(rectangle))
            text += Format(", depth {0}", widget->depth());
        if (const auto* const label = dynamic_cast<const Label*>(rectangle)) text += Format(", \"{0}\"", label->text());
        text += '\n';
        isShown = true;
    }
    // isShown counts as 0 or 1. An object without a line of its own adds no indentation, so its
    // children move up to its level.
    for (size_t i = 0; i < object.childCount(); ++i) Add(text, object.child(i), root, indent + isShown);
}

}  // namespace

std::string DumpLayout(const UIRoot& root) {
    std::string text;
    Add(text, root.object(), root, 0);
    return text;
}

}  // namespace hc
