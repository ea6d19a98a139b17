/*
 * Moves a dragged item under a temporary panel, and on release onto a surface or back home.
 * OnDragStart() picks the item or a fresh copy and calls OnDragDropStart(), which creates the
 * carrier. OnDrag() then moves the item within it, and OnDragEnd() passes the object under the
 * finger to OnDragDropRelease(). m_carrier also marks a running drag: while it is empty, OnDrag()
 * and OnDragEnd() do nothing.
 */
#include "stage/widgets/DragDropItem.h"

#include "stage/objects/Instantiate.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/UIRoot.h"

namespace hc {

namespace {

// Above 10,000, so NormalizePanelDepths() leaves it as it is.
constexpr int kCarriedDepth = 50000;

void LayOutLater(SceneObject* holder) {
    if (ChildLayout* const layout = holder ? holder->GetComponent<ChildLayout>() : nullptr) layout->LayOutLater();
}

}  // namespace

void DragDropItem::OnDragStart() {
    UICamera* const camera = UICamera::Current();
    if (!camera || m_carrier) return;
    DragDropItem* carried = this;
    if (cloneOnDrag) {
        SceneObject& copy = Instantiate(object(), object().parent());
        carried = copy.GetComponent<DragDropItem>();
        carried->m_source = this;
        // Sends the rest of this touch to the copy. The original has no carrier and would ignore
        // the drag.
        camera->touch().dragged = copy;
    }
    carried->OnDragDropStart();
}

void DragDropItem::OnDragDropStart() {
    // The old place must be noted before SetParent() below changes it.
    m_home = object().parent();
    m_homeIndex = object().siblingIndex();
    m_homePlace = transform().localPosition();
    UIRoot* const root = object().GetComponentAbove<UIRoot>();
    SceneObject& carrier = SceneObject::Create("Carried", root ? &root->object() : nullptr);
    if (const Panel* const panel = object().GetComponentAbove<Panel>()) carrier.layer = panel->object().layer;
    carrier.AddComponent<Panel>().depth = kCarriedDepth;
    m_carrier = carrier;
    object().SetParent(&carrier, Keep::World);
    EnableColliders(false);
    LayOutLater(m_home.get());
}

// Switches the item's colliders on or off. They are off while the item is dragged, so that touches reach what lies
// below the item.
void DragDropItem::EnableColliders(bool isEnabled) {
    for (BoxCollider* collider : object().GetComponentsBelow<BoxCollider>()) collider->set_enabled(isEnabled);
}

void DragDropItem::OnDrag(Vector2 delta) {
    if (m_carrier) transform().set_localPosition(transform().localPosition() + Vector3{delta.x, delta.y, 0});
}

void DragDropItem::OnDragEnd() {
    if (!m_carrier) return;
    UICamera* const camera = UICamera::Current();
    OnDragDropRelease(camera ? camera->touch().current.get() : nullptr);
}

void DragDropItem::OnDragDropRelease(SceneObject* surface) {
    // The carrier lives until the end of the frame, so an item that is no copy can still be moved
    // out of it below.
    if (m_carrier) m_carrier->Destroy();
    m_carrier = nullptr;
    if (m_source) return;  // a copy is destroyed together with m_carrier, its parent
    EnableColliders(true);
    const DropSurface* const place = surface ? surface->GetComponentAbove<DropSurface>() : nullptr;
    if (place) {
        SceneObject& holder = place->holder ? *place->holder : place->object();
        object().SetParent(&holder, Keep::World);
        LayOutLater(&holder);
    } else {
        // The index counts among the home's children, so the parent must be set first.
        object().SetParent(m_home.get());
        object().SetSiblingIndex(m_homeIndex);
        transform().set_localPosition(m_homePlace);
        LayOutLater(m_home.get());
    }
}

}  // namespace hc
