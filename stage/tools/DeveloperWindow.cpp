#include "stage/tools/DeveloperWindow.h"

#include "stage/tools/ImGuiBackend.h"
#include "stage/tools/ImGuiVersions.h"

namespace hc {

void DeveloperWindow::OnLateUpdate(const StageTime& time) {
    ImGuiBackend::Get().BeginFrame(time);
    // Otherwise all others would stand in what it leaves open when it throws.
    imgui::Guard([this] { OnWindow(); });
}

}  // namespace hc
