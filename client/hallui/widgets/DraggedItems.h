// Two kinds of things that a finger carries into a squad. Where a copy is carried, the item that it was made from has
// the callbacks.
#pragma once

#include <cstdint>
#include <functional>

#include "stage/widgets/DragDropItem.h"

namespace hc {

// A role's "Icon", with his id in its label "ID". It only counts on the places "1Player", "2AI" and "3AI".
class ItemAssistRoleDrag : public DragDropItem {
public:
    using OnDrop = std::function<void(SceneObject* surface, uint32_t roleId)>;
    OnDrop onRelease;

protected:
    void OnDragDropStart() override;
    void OnDragDropRelease(SceneObject* surface) override;
};

// Leaves everything to a script.
class UIDragDropItemEvent : public DragDropItem {
public:
    // Scripts know them as OnDragStart and OnDragDrop.
    std::function<void(SceneObject* copy)> onDragStart;
    std::function<void(SceneObject* surface)> onDragDrop;  // none, where there is nothing

protected:
    void OnDragDropStart() override;
    void OnDragDropRelease(SceneObject* surface) override;

private:
    UIDragDropItemEvent* original() const { return dynamic_cast<UIDragDropItemEvent*>(source()); }
};

}  // namespace hc
