/*
 * Swaps a placeholder for a copy of its template. Replace() runs from OnCreated(), or directly
 * from ReplaceObject() if creation hasn't happened yet. It calls Spawn(), which keeps the copy in
 * m_spawned and destroys the placeholder. A widget's copy then also takes over the old rectangle,
 * anchors and depth.
 */
#include "client/ui/Placeholders.h"

#include "base/Debug.h"
#include "stage/objects/Instantiate.h"
#include "stage/widgets/Anchor.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

// The old widget's anchors win: if it has none, the copy loses its own, because they could move it
// away from the rectangle it has just been given.
void TakeOverAnchors(const Widget& old, Widget& made) {
    const Anchor* const from = old.object().GetComponent<Anchor>();
    Anchor* to = made.object().GetComponent<Anchor>();
    if (!from) {
        if (to) to->DestroyNow();
        return;
    }
    if (!to) to = &made.object().AddComponent<Anchor>();
    for (const auto edge : {&Anchor::left, &Anchor::right, &Anchor::bottom, &Anchor::top}) to->*edge = from->*edge;
    to->Solve();
}

void TakeOver(const Widget& old, Widget& made) {
    const SceneObject* const parent = made.object().parent();
    made.set_alpha(old.alpha());
    // The aspect is free while the size is set, so that width and height can be taken over
    // independently. The old ratio and mode follow afterwards.
    made.set_keepAspect(KeepAspect::Free);
    made.SetRect(MapRect(old.rect(), old.transform(), parent ? &parent->transform : nullptr));
    made.SetSize(old.width(), old.height());
    made.set_aspectRatio(old.aspectRatio());
    made.set_keepAspect(old.keepAspect());
    TakeOverAnchors(old, made);
}

}  // namespace

SceneObject* Placeholder::ReplaceObject(SceneObject* obj) {
    Placeholder* const placeholder = obj ? obj->GetComponent<Placeholder>() : nullptr;
    if (!placeholder) return obj;
    const bool wasOn = obj->activeSelf();
    if (!placeholder->spawnedObj()) obj->SetActive(true);
    if (!placeholder->spawnedObj()) placeholder->Replace();  // under an inactive parent, OnCreated() hasn't run yet
    SceneObject* const spawned = placeholder->spawnedObj();
    if (spawned && !wasOn) spawned->SetActive(false);
    return spawned;
}

SceneObject& Placeholder::Spawn() {
    m_spawned = InstantiateAs(object().name, *templateObj, object().parent());
    m_spawned->transform.set_local(transform().localPosition(), transform().localRotation(), transform().localScale());
    // Moves the copy before this object, so that a search by name already finds the copy.
    m_spawned->SetSiblingIndex(object().siblingIndex());
    object().Destroy();
    return *m_spawned;
}

void SceneObjectPlaceholder::Replace() {
    // The flag is set before the copy is made, so a second call, such as from OnCreated() after
    // ReplaceObject(), makes no second copy.
    if (std::exchange(isReplaced, true)) return;
    BringForward(Spawn());
}

void WidgetPlaceholder::Replace() {
    const Widget* const old = object().GetComponentBelow<Widget>(Inactive::Include);
    if (!old) return Debug::LogError("Widget placeholder can not be used without widget.");
    if (!templateObj->GetComponentBelow<Widget>(Inactive::Include))
        return Debug::LogError("The prefab isn't a widget.");

    SceneObject& copy = Spawn();
    Widget& made = *copy.GetComponentBelow<Widget>(Inactive::Include);
    TakeOver(*old, made);
    // One shift for all widgets keeps their order within the copy. If the old depth is 50 and the
    // copy's first widget has 3, the shift is 47, and a widget at 5 moves to 52.
    const int shift = old->depth() - made.depth();
    for (Widget* widget : copy.GetComponentsBelow<Widget>(Inactive::Include))
        widget->set_depth(widget->depth() + shift);
    const Panel* const oldPanel = object().GetComponent<Panel>();
    const Panel* const madePanel = copy.GetComponent<Panel>();
    if (oldPanel && madePanel) AdjustDepth(copy, oldPanel->depth - madePanel->depth);
    object().SetActive(false);
}

}  // namespace hc
