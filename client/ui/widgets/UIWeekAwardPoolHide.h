// Calls "OnHide" in its object's script when a touch ends outside the child "Widget".
#pragma once

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class UIWeekAwardPoolHide : public Component {
public:
    void TouchInUI(Vector2 screenPosition) const;
    void HideFunc() const;

protected:
    void OnUpdate(const StageTime& time) override;
};

}  // namespace hc
