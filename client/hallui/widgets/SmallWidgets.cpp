/*
 * Holds four independent widgets that share no state. Two of them poll in every frame: the swipe
 * detector reads the first touch, and ShowProp reads the material. The page dots change only when
 * SetPage() is called, and the menu reacts only to clicks.
 */
#include "client/hallui/widgets/SmallWidgets.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/hallui/HallParts.h"
#include "stage/draw/Material.h"
#include "stage/render/MeshRenderer.h"
#include "stage/touch/TouchInput.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Sprite.h"

namespace hc {

void UIDragPageNum::OnStarted() {
    if (goDuplicate) goDuplicate->SetActive(false);
}

void UIDragPageNum::SetPage(int32_t page, int32_t total) {
    // The dots are rebuilt only if the total has changed. As the new total is stored first,
    // goDuplicate and the Grid must be in place by then: a second call with the same total doesn't
    // make the dots.
    if (std::exchange(nTotalPage, total) != total) MakeDots();
    int32_t place = 0;
    for (const auto& dot : arPageIcon) dot->set_spriteName(place++ == page ? "Dot_White" : "Dot_Gray");
}

void UIDragPageNum::MakeDots() {
    Grid* const grid = object().GetComponent<Grid>();
    if (!goDuplicate || !grid) return;
    for (const auto& dot : std::exchange(arPageIcon, {})) {
        if (dot) dot->object().DestroyNow();
    }
    for (int32_t page = 0; page < nTotalPage; ++page) {
        auto& dot = CopyBelow<Sprite>(goDuplicate.get(), object());
        dot.transform().set_localScale(goDuplicate->transform.localScale());
        // The copies need this because OnStarted() deactivates the template.
        dot.object().SetActive(true);
        arPageIcon.emplace_back(dot);
    }
    grid->LayOut();
}

void SliderDectector::OnUpdate(const StageTime& time) {
    const std::vector<Touch>& touches = TouchInput::Instance().touches();
    if (touches.empty()) return;
    const Touch touch = touches.front();
    if (touch.phase == TouchPhase::Began) m_anchor = touch.position.x;
    if (touch.phase != TouchPhase::Moved) return;
    const float way = touch.position.x - m_anchor;
    // A swipe doesn't click the button on which it ends.
    if (std::abs(way) > static_cast<float>(adjust) && UICamera::Current()) UICamera::Current()->CancelTap(touch.finger);
    if (-way > static_cast<float>(adjust) && leftDlg) leftDlg();
    if (way <= static_cast<float>(adjust)) return;
    // A swipe to the right starts afresh here. With `adjust` at 200, a finger that goes from 100
    // to 310 calls rightDlg, and has to pass 510 for the next call.
    m_anchor = touch.position.x;
    if (rightDlg) rightDlg();
}

void PVEEntrance::OnCreated() {
    Connect("Close", onClose);
    Connect("Career", onCareer);
    Connect("Tour", onTour);
}

// Does nothing if the object has no such button.
void PVEEntrance::Connect(std::string_view button, const Handler& handler) {
    SceneObject* const part = object().Find(button);
    if (!part) return;
    // The handler is captured by reference, so it can still be set or replaced after OnCreated().
    // It belongs to the menu, which is why `self` is checked before it is read. The copy in `call`
    // survives if the handler destroys the menu.
    AddClick(*part, [self = Ref<PVEEntrance>(this), &handler](SceneObject& clicked) {
        if (const Handler call = self ? handler : nullptr) call(&clicked);
    });
}

void ShowProp::OnUpdate(const StageTime& time) {
    const auto* const renderer = object().GetComponent<Renderer>();
    // Without a renderer or a material, intProp keeps its last value.
    if (renderer && renderer->material) intProp = renderer->material->renderQueue;
}

}  // namespace hc
