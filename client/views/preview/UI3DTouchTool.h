// Calls one function when a finger presses hard on this component's object, once for each press, and another function
// when the finger is lifted.
#pragma once

#include <functional>

#include "stage/objects/Component.h"
#include "stage/touch/TouchTarget.h"

namespace hc {

class UI3DTouchTool : public Component, public TouchTarget {
public:
    // Calls On3DTouch if the first finger now presses hard. Runs in every frame.
    void Trigger3DTouch();

    std::function<void()> On3DTouch;
    std::function<void()> OnPressExit;

protected:
    void OnUpdate(const StageTime& time) override { Trigger3DTouch(); }
    void OnPress(bool isDown) override;

private:
    bool IsStartPresCheck = false;  // the finger is down, but hasn't pressed hard yet
};

}  // namespace hc
