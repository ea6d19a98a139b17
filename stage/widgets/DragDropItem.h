// Something that a finger can pick up and drop onto another object, its surface. It leaves its list while it is
// carried, above everything else; either the item itself, or a copy of it. Derive from it to hear of start and release.
#pragma once

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class DragDropItem : public Component, public TouchTarget {
public:
    bool cloneOnDrag = false;

    // On a copy: the item that it was made from.
    DragDropItem* source() const { return m_source.get(); }

protected:
    void OnDragStart() override;
    void OnDrag(Vector2 delta) override;
    void OnDragEnd() override;

    // On the item that is carried. An overriding function calls this one first.
    virtual void OnDragDropStart();
    // The surface may be none. A copy vanishes at the frame's end; an item stays on a surface that has a DropSurface,
    // and goes back where it was from any other.
    virtual void OnDragDropRelease(SceneObject* surface);

private:
    void EnableColliders(bool isEnabled);

    Ref<DragDropItem> m_source;
    Ref<SceneObject> m_home;
    size_t m_homeIndex = 0;
    Vector3 m_homePlace;
    Ref<SceneObject> m_carrier;  // holds it while it is carried
};

// Where items can be left for good.
class DropSurface : public Component {
public:
    Ref<SceneObject> holder;  // becomes their parent; none: the object itself
};

}  // namespace hc
