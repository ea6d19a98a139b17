// Callbacks for touches and keys. A component overrides those that it needs. UICamera calls them on all components of
// the touched object that are switched on.
#pragma once

#include <string_view>

#include "stage/maths/Vector.h"
#include "stage/touch/TouchInput.h"

namespace hc {

class SceneObject;

class TouchTarget {
public:
    virtual ~TouchTarget() = default;

    virtual void OnPress(bool isDown) {}
    // The object was pressed and released without a drag.
    virtual void OnClick() {}

    // These are called on the object where the drag began, wherever the finger is now. `delta` is in units of the UI
    // root.
    virtual void OnDragStart() {}
    virtual void OnDrag(Vector2 delta) {}
    virtual void OnDragEnd() {}
    // These are called on the object below the finger: when a drag enters it, and when the finger lets go there.
    virtual void OnDragOver(SceneObject& dragged) {}
    virtual void OnDrop(SceneObject& dragged) {}
    // Returns whether a drag that begins on the object has an effect. Override this together with OnDrag, because a
    // drag on a button counts as a tap if none of the button's components uses it.
    virtual bool usesDrags() const { return false; }

    // The object that was pressed last is selected. It has the keyboard focus.
    virtual void OnSelect(bool isSelected) {}
    virtual void OnKey(Key key) {}
    virtual void OnText(std::string_view typed) {}
};

}  // namespace hc
