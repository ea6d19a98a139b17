#include "stage/tools/DeveloperWindow.h"

#include "stage/tools/ImGuiBackend.h"
#include "stage/tools/ImGuiVersions.h"

namespace hc {

void DeveloperWindow::OnLateUpdate(const StageTime& time) {
    ImGuiBackend::Get().BeginFrame(time);
    // If OnWindow throws, this closes the ImGui windows that it has left open. Otherwise the next developer windows
    // would appear inside them.
    imgui::Guard([this] { OnWindow(); });
}

}  // namespace hc
