// The base of windows for developers, such as the log, measurements, or switches for experiments. A derived class draws
// its window in OnWindow, with the functions of imgui.h, anew in each frame:
//
//     void SpeedWindow::OnWindow() {
//         ImGui::Begin("Speed");
//         ImGui::SliderFloat("of time", &speed, 0, 4);
//         ImGui::End();
//     }
//
// Developer windows are drawn above everything else. A touch on them also reaches what lies below; switch the UICamera
// off while that matters.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class DeveloperWindow : public Component {
protected:
    virtual void OnWindow() = 0;

    void OnLateUpdate(const StageTime& time) final;
};

}  // namespace hc
