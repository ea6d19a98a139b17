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
    // Whether drags that begin on the object have an effect. If no component of a button uses drags, they remain taps.
    virtual bool usesDrags() const { return false; }

    // The object that was pressed last is selected. It has the keyboard focus.
    virtual void OnSelect(bool isSelected) {}
    virtual void OnKey(Key key) {}
    virtual void OnText(std::string_view typed) {}
};

}  // namespace hc
