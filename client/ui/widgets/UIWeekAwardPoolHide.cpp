#include "client/ui/widgets/UIWeekAwardPoolHide.h"

#include "client/common/Hierarchy.h"
#include "client/script/LuaComponent.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Widget.h"

namespace hc {

void UIWeekAwardPoolHide::OnUpdate(const StageTime& time) {
    const std::vector<Touch>& touches = TouchInput::Instance().touches();
    if (!touches.empty() && touches[0].phase == TouchPhase::Ended) TouchInUI(touches[0].position);
}

// Calls HideFunc() if the touch is outside the child "Widget". Converts the touch's position from pixels to the
// widget's own units first.
void UIWeekAwardPoolHide::TouchInUI(Vector2 screenPosition) const {
    const auto* const widget = GameUtils::GetComponentInChild<Widget>(&object(), "Widget");
    if (!widget || !UICamera::Current()) return;
    const Transform& place = widget->transform();
    const Vector3 touched = place.ToLocal(UICamera::Current()->PointOnPlane(screenPosition, place.position()));
    if (!widget->rect().Contains({touched.x, touched.y})) HideFunc();
}

void UIWeekAwardPoolHide::HideFunc() const {
    if (const auto* const script = object().GetComponent<LuaComponent>()) script->CallMethod("OnHide");
}

}  // namespace hc
