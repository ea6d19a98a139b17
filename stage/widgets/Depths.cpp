/*
 * Changes the depths of panels and widgets, which decide what is drawn on top. BringForward adds a
 * large step and then renumbers the depths from 0, so repeated calls don't make them grow. Panels
 * are ranked among all panels, widgets only within their own panel.
 */
#include "stage/widgets/Depths.h"

#include <algorithm>

#include "stage/objects/World.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

constexpr int kForward = 1000;
// Panels from this depth on, and those with a negative depth, are left out of the renumbering and
// keep their depth.
constexpr int kAboveAllScreens = 10'000;

// These overloads hide that a panel's depth is a field, while a widget's depth has a getter and a setter.
int DepthOf(const Panel& panel) {
    return panel.depth;
}
int DepthOf(const Widget& widget) {
    return widget.depth();
}
void SetDepth(Panel& panel, int depth) {
    panel.depth = depth;
}
void SetDepth(Widget& widget, int depth) {
    widget.set_depth(depth);
}

template <class T>
void Normalize(std::vector<T*> all) {
    // Stable, so that elements of equal order stay in the sequence in which they were collected.
    std::stable_sort(all.begin(), all.end(), [](const T* a, const T* b) { return IsLower(*a, *b); });
    int rank = -1, last = 0;
    for (T* one : all) {
        const int depth = DepthOf(*one);
        // Equal neighbours share a rank: 0, 5, 5, 1007 become 0, 1, 1, 2. The test for a negative
        // rank gives the first element 0 even if its depth equals the initial `last`.
        if (rank < 0 || depth != last) ++rank;
        // Keeps the old depth, since SetDepth overwrites it.
        last = depth;
        SetDepth(*one, rank);
    }
}

}  // namespace

bool IsLower(const Panel& a, const Panel& b) {
    return a.OrderOf(nullptr) < b.OrderOf(nullptr);
}

bool IsLower(const Widget& a, const Widget& b) {
    const Panel* const panelA = a.panel();
    const Panel* const panelB = b.panel();
    // Drawing order can only be compared if both widgets have a panel; otherwise the bare depths
    // decide.
    return panelA && panelB ? panelA->OrderOf(&a) < panelB->OrderOf(&b) : a.depth() < b.depth();
}

void AdjustDepth(SceneObject& object, int adjustment) {
    if (object.GetComponent<Panel>()) {
        // Nested and inactive panels move along, so their order relative to this one is kept. The
        // widgets' depths stay as they are.
        for (Panel* panel : object.GetComponentsBelow<Panel>(Inactive::Include)) panel->depth += adjustment;
        return;
    }
    for (Widget* widget : object.GetComponentsBelow<Widget>(Inactive::Include)) {
        widget->set_depth(widget->depth() + adjustment);
    }
}

void BringForward(SceneObject& object) {
    AdjustDepth(object, kForward);
    const Panel* const panel = object.GetComponentAbove<Panel>();
    if (!panel) return;
    // The search above starts at the object itself, so this tells whether it has a panel of its
    // own.
    if (&panel->object() == &object) {
        NormalizePanelDepths();
    } else {
        NormalizeWidgetDepths(*panel);
    }
}

void NormalizeDepths(std::vector<Widget*> widgets) {
    Normalize(std::move(widgets));
}

void NormalizePanelDepths() {
    std::vector<Panel*> panels;
    for (const SceneObject* top : World::Instance().objects()) {
        std::ranges::copy_if(top->GetComponentsBelow<Panel>(Inactive::Include), std::back_inserter(panels),
                             [](const Panel* panel) { return panel->depth >= 0 && panel->depth < kAboveAllScreens; });
    }
    Normalize(std::move(panels));
}

void NormalizeWidgetDepths(const Panel& panel) {
    std::vector<Widget*> widgets = panel.object().GetComponentsBelow<Widget>();
    // Drops widgets that belong to a nested panel, whose depths are ranked separately.
    std::erase_if(widgets, [&panel](const Widget* widget) { return widget->panel() != &panel; });
    Normalize(widgets);
}

}  // namespace hc
