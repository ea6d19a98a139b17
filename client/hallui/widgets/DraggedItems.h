// Two kinds of items that the player drags into a squad. If a copy is dragged, the original's callbacks are called.
#pragma once

#include <cstdint>
#include <functional>

#include "stage/widgets/DragDropItem.h"

namespace hc {

// The "Icon" of a role. Its label "ID" has the id of the role. Only drops on "1Player", "2AI" and "3AI" call onRelease.
class ItemAssistRoleDrag : public DragDropItem {
public:
    using OnDrop = std::function<void(SceneObject* surface, uint32_t roleId)>;
    OnDrop onRelease;

protected:
    void OnDragDropStart() override;
    void OnDragDropRelease(SceneObject* surface) override;
};

// An item whose callbacks are set by a script.
class UIDragDropItemEvent : public DragDropItem {
public:
    // Scripts see these as OnDragStart and OnDragDrop.
    std::function<void(SceneObject* copy)> onDragStart;
    std::function<void(SceneObject* surface)> onDragDrop;  // nullptr if nothing is below the finger

protected:
    void OnDragDropStart() override;
    void OnDragDropRelease(SceneObject* surface) override;

private:
    UIDragDropItemEvent* original() const { return dynamic_cast<UIDragDropItemEvent*>(source()); }
};

}  // namespace hc
