// Calls back when a finger presses its object hard, once for each press, and when the finger is lifted.
#pragma once

#include <functional>

#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class UI3DTouchTool : public Component, public TouchTarget {
public:
    // Checks the first finger's pressure. This component calls it in every frame.
    void Trigger3DTouch();

    std::function<void()> On3DTouch;
    std::function<void()> OnPressExit;

protected:
    void OnUpdate(const StageTime& time) override { Trigger3DTouch(); }
    void OnPress(bool isDown) override;

private:
    bool IsStartPresCheck = false;  // pressed, but not hard so far
};

}  // namespace hc
