// What a component hears when fingers and keys meet its object: implement what you need. UICamera tells all components
// of the touched object that are switched on.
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
    // Pressed and released in place; a drag is no click.
    virtual void OnClick() {}

    // To the object on which the drag began, wherever the finger is now. `delta` is in units of the UI root.
    virtual void OnDragStart() {}
    virtual void OnDrag(Vector2 delta) {}
    virtual void OnDragEnd() {}
    // To what lies below the finger meanwhile: when it comes there, and when it lets go.
    virtual void OnDragOver(SceneObject& dragged) {}
    virtual void OnDrop(SceneObject& dragged) {}

    // What was pressed last is selected, and gets the keys.
    virtual void OnSelect(bool isSelected) {}
    virtual void OnKey(Key key) {}
    virtual void OnText(std::string_view typed) {}
};

}  // namespace hc
