// An item that a finger can drag and drop onto another object, the surface. While it is dragged, the item or a copy of
// it leaves its list, and is drawn above everything else. Derive a class to react to the start and the release.
#pragma once

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class DragDropItem : public Component, public TouchTarget {
public:
    bool cloneOnDrag = false;

    // The item from which this copy was made; nullptr if this is no copy.
    DragDropItem* source() const { return m_source.get(); }

protected:
    void OnDragStart() override;
    void OnDrag(Vector2 delta) override;
    void OnDragEnd() override;
    bool usesDrags() const override { return true; }

    // Called when a drag starts, on the item that is dragged. If `cloneOnDrag` is true, that is the copy. An override
    // must call this function first.
    virtual void OnDragDropStart();
    // Called when the item is released; `surface` is the object under the finger, or nullptr. A copy is destroyed at
    // the end of the frame. An item stays on a surface that has a DropSurface, and otherwise returns to its old place.
    virtual void OnDragDropRelease(SceneObject* surface);

private:
    void EnableColliders(bool isEnabled);

    Ref<DragDropItem> m_source;
    Ref<SceneObject> m_home;
    size_t m_homeIndex = 0;
    Vector3 m_homePlace;
    Ref<SceneObject> m_carrier;  // parent of the item while it is dragged
};

// Marks a surface on which dropped items stay.
class DropSurface : public Component {
public:
    Ref<SceneObject> holder;  // becomes the items' parent; nullptr: the object itself
};

}  // namespace hc
