/*
 * Connects two kinds of draggable items to callbacks. ItemAssistRoleDrag reports the object
 * dropped on one of three named places, and UIDragDropItemEvent passes its events to the item it
 * was copied from. The overrides also call the base class, which keeps the normal dragging.
 */
#include "client/hallui/widgets/DraggedItems.h"

#include "base/Debug.h"
#include "client/common/Hierarchy.h"
#include "client/script/LuaComponent.h"
#include "client/ui/Screens.h"
#include "stage/widgets/Depths.h"

namespace hc {

void ItemAssistRoleDrag::OnDragDropStart() {
    const SceneObject* const icon = object().parent() ? object().parent()->Find("Icon") : nullptr;
    // Takes over the callback of the parent's "Icon" before the base class starts the drag, while
    // the parent is still the one from before.
    if (const auto* const home = icon ? icon->GetComponent<ItemAssistRoleDrag>() : nullptr) onRelease = home->onRelease;
    DragDropItem::OnDragDropStart();
    if (SceneObject* const side = object().Find("Side")) side->SetActive(false);
    BringForward(object());
}

void ItemAssistRoleDrag::OnDragDropRelease(SceneObject* surface) {
    DragDropItem::OnDragDropRelease(surface);
    const bool isPlace = surface && (surface->name == "1Player" || surface->name == "2AI" || surface->name == "3AI");
    if (!isPlace) return Debug::Log("position error: no set position");
    if (onRelease) onRelease(surface, CommonFunction::GetObjectID(&object()));
}

void UIDragDropItemEvent::OnDragDropStart() {
    DragDropItem::OnDragDropStart();
    if (!cloneOnDrag) return;
    // Disables the scripts on the dragged copy, including those on its children, before the
    // original hears of the drag.
    for (LuaComponent* script : object().GetComponentsBelow<LuaComponent>()) script->set_enabled(false);
    if (original() && original()->onDragStart) original()->onDragStart(&object());
}

void UIDragDropItemEvent::OnDragDropRelease(SceneObject* surface) {
    DragDropItem::OnDragDropRelease(surface);
    // The surface is passed on as it came, even if it is null.
    if (original() && original()->onDragDrop) original()->onDragDrop(surface);
}

}  // namespace hc
