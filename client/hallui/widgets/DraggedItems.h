// Two widgets that the player can drag into a squad. If dragging creates a copy, the callbacks of the original are
// called.
#pragma once

#include <cstdint>
#include <functional>

#include "stage/widgets/DragDropItem.h"

namespace hc {

// The icon of a role, in an object named "Icon" with the role's id in the label "ID". onRelease is called only if the
// player drops the icon on an object named "1Player", "2AI" or "3AI".
class ItemAssistRoleDrag : public DragDropItem {
public:
    using OnDrop = std::function<void(SceneObject* surface, uint32_t roleId)>;
    OnDrop onRelease;

protected:
    void OnDragDropStart() override;
    void OnDragDropRelease(SceneObject* surface) override;
};

// A draggable widget whose callbacks are set by a script. They are called only if `cloneOnDrag` is set.
class UIDragDropItemEvent : public DragDropItem {
public:
    // In scripts, these callbacks have the names OnDragStart and OnDragDrop.
    std::function<void(SceneObject* copy)> onDragStart;
    std::function<void(SceneObject* surface)> onDragDrop;  // nullptr if nothing is below the finger

protected:
    void OnDragDropStart() override;
    void OnDragDropRelease(SceneObject* surface) override;

private:
    UIDragDropItemEvent* original() const { return dynamic_cast<UIDragDropItemEvent*>(source()); }
};

}  // namespace hc
