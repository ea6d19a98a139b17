// UIManager's functions for the depths of panels and widgets, which decide what covers what. Panels are renumbered by
// the functions of stage/widgets/Depths.h. AdjustDepth() changes the depth of a widget, together with those of all its
// descendants on the same panel.
#include <algorithm>

#include "base/Debug.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

constexpr int kPanelForward = 5000;
constexpr int kWidgetForward = 1000;

// Takes the object's own widgets first, because GetWidgetsUnderSamePanel() starts with the
// children and only appends to the list.
std::vector<Widget*> WidgetsOf(const SceneObject& go) {
    std::vector<Widget*> widgets = go.GetComponents<Widget>();
    UIManager::GetWidgetsUnderSamePanel(go, widgets);
    return widgets;
}

}  // namespace

void UIManager::BringPanelForward(SceneObject* go) {
    if (!go) return Debug::LogError("BringPanelForward: go == null ");
    // The qualified name is needed: within the class, a plain AdjustDepth() would mean the member
    // function, which rejects panels.
    hc::AdjustDepth(*go, kPanelForward);
    NormalizePanelDepths();
}

void UIManager::BringWidgetForward(SceneObject& go) {
    if (go.GetComponent<Panel>()) return Debug::LogErrorFormat("BringWidgetForward: {0} is a panel.", go.name);
    if (!go.GetComponent<Widget>()) return Debug::LogErrorFormat("BringWidgetForward: {0} is no widget.", go.name);
    // Adding the same amount to the widget and its descendants keeps their order: depths of 3 and
    // 5 become 1003 and 1005. After that, the widgets of the panel above, if there is one, are
    // renumbered.
    AdjustDepth(go, kWidgetForward);
    if (const Panel* const panel = go.GetComponentAbove<Panel>()) NormalizeWidgetDepths(*panel);
}

void UIManager::AdjustDepth(SceneObject& go, int adjustment) {
    if (go.GetComponent<Panel>()) return Debug::LogError("UIManager.AdjustDepth: Only support widget");
    for (Widget* widget : WidgetsOf(go)) widget->set_depth(widget->depth() + adjustment);
}

void UIManager::NormalizeWidgetDepths(const Panel& panel) {
    std::vector<Widget*> widgets;
    GetWidgetsUnderSamePanel(panel.object(), widgets);
    NormalizeDepths(std::move(widgets));
}

void UIManager::GetWidgetsUnderSamePanel(const SceneObject& parent, std::vector<Widget*>& widgets) {
    for (const SceneObject* child : parent.children()) {
        // A child with its own panel is skipped together with everything below it, even if it also
        // has a widget.
        if (child->GetComponent<Panel>()) continue;
        if (Widget* const widget = child->GetComponent<Widget>()) widgets.push_back(widget);
        GetWidgetsUnderSamePanel(*child, widgets);
    }
}

int UIManager::GetMinDepth(const SceneObject& go) {
    const std::vector<Widget*> widgets = WidgetsOf(go);
    // The minimum of an empty range is undefined, hence the check. A result of 0 can mean a depth
    // of 0 or no widgets.
    return widgets.empty() ? 0 : std::ranges::min(widgets, {}, &Widget::depth)->depth();
}

}  // namespace hc
