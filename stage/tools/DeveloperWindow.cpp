#include "stage/tools/DeveloperWindow.h"

#include <imgui.h>
// After it:
#include <imgui_internal.h>

#include "stage/tools/DeveloperScreen.h"

namespace hc {

void DeveloperWindow::OnLateUpdate(const StageTime& time) {
    DeveloperScreen::Get().BeginFrame(time);
    try {
        OnWindow();
    } catch (...) {
        // Otherwise all others would stand in the window that it left open.
        ImGui::ErrorCheckEndFrameRecover(nullptr);
        throw;
    }
}

}  // namespace hc
