/*
 * A press arms the check. The first update that finds the first touch's pressure above 5 disarms
 * it, and only then calls On3DTouch.
 */
#include "client/views/preview/UI3DTouchTool.h"

namespace hc {

void UI3DTouchTool::OnPress(bool isDown) {
    IsStartPresCheck = isDown;
    if (!isDown && OnPressExit) OnPressExit();
}

void UI3DTouchTool::Trigger3DTouch() {
    constexpr float kHard = 5;
    const std::vector<Touch>& touches = TouchInput::Instance().touches();
    if (!IsStartPresCheck || touches.empty() || touches[0].pressure <= kHard) return;
    IsStartPresCheck = false;
    if (On3DTouch) On3DTouch();
}

}  // namespace hc
