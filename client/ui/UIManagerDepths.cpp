// Who covers whom. Unlike the stage's tools, these renumber only the panels that were registered.
#include <algorithm>

#include "base/Debug.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Depths.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/ScrollView.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

constexpr int kPanelForward = 5000;
constexpr int kWidgetForward = 1000;

// A list's panel is numbered along with the screen that it stands in, never by itself.
std::vector<Panel*> ManagedPanelsOf(const Panel& panel) {
    if (panel.object().GetComponent<ScrollView>()) return {};
    return panel.object().GetComponentsBelow<Panel>(Inactive::Include);
}

std::vector<Widget*> WidgetsOf(const SceneObject& go) {
    std::vector<Widget*> widgets = go.GetComponents<Widget>();
    UIManager::GetWidgetsUnderSamePanel(go, widgets);
    return widgets;
}

}  // namespace

void UIManager::RegisterPanel(Panel* panel) {
    if (!panel) return Debug::LogWarning("UIManager.RegisterPanel, panel is null.");
    for (Panel* one : ManagedPanelsOf(*panel)) {
        if (std::ranges::count(panelList, Ref<Panel>(one)) == 0) panelList.push_back(one);
    }
}

void UIManager::UnregisterPanel(Panel* panel) {
    if (!panel) return Debug::LogWarning("UIManager.UnregisterPanel, panel is null.");
    for (Panel* one : ManagedPanelsOf(*panel)) std::erase(panelList, Ref<Panel>(one));
}

void UIManager::NormalizePanelDepths() {
    std::erase(panelList, Ref<Panel>());
    std::vector<Panel*> panels;
    for (const Ref<Panel>& panel : panelList) panels.push_back(panel.get());
    NormalizeDepths(std::move(panels));
}

void UIManager::BringPanelForward(SceneObject* go) {
    if (!go) return Debug::LogError("BringPanelForward: go == null ");
    if (!go->GetComponent<UIManagedPanel>()) go->AddComponent<UIManagedPanel>();
    hc::AdjustDepth(*go, kPanelForward);
    NormalizePanelDepths();
}

void UIManager::BringWidgetForward(SceneObject& go) {
    if (go.GetComponent<Panel>()) return Debug::LogErrorFormat("BringWidgetForward: {0} is a panel.", go.name);
    if (!go.GetComponent<Widget>()) return Debug::LogErrorFormat("BringWidgetForward: {0} is no widget.", go.name);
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
        if (child->GetComponent<Panel>()) continue;
        if (Widget* const widget = child->GetComponent<Widget>()) widgets.push_back(widget);
        GetWidgetsUnderSamePanel(*child, widgets);
    }
}

int UIManager::GetMinDepth(const SceneObject& go) {
    const std::vector<Widget*> widgets = WidgetsOf(go);
    return widgets.empty() ? 0 : std::ranges::min(widgets, {}, &Widget::depth)->depth();
}

}  // namespace hc
