// A window for developers: the log, measurements, switches to try things with. Derive one and say in OnWindow what it
// shows, with the functions of imgui.h, anew in each frame:
//
//     void SpeedWindow::OnWindow() {
//         ImGui::Begin("Speed");
//         ImGui::SliderFloat("of time", &speed, 0, 4);
//         ImGui::End();
//     }
//
// They stand over everything else. What lies below feels a touch, too: while that matters, switch the UICamera off.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class DeveloperWindow : public Component {
protected:
    virtual void OnWindow() = 0;

    void OnLateUpdate(const StageTime& time) final;
};

}  // namespace hc
