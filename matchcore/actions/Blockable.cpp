/*
 * Turns a clip's key frame, counted in frames, into the start and end of the block window in
 * seconds.
 */
#include "matchcore/actions/Blockable.h"

#include "matchcore/config/PlayerAnimAttribute.h"

namespace hc {

using IM::Number;

void Blockable::Init(const AnimAttr* animAttr, Number framerate, int beginFrameOffset) {
    // Equal bounds keep the window closed, because blockable() compares strictly with both.
    m_fBlockableBeginTime = m_fBlockableEndTime = Number::zero;
    const auto* window = animAttr ? animAttr->Get<KeyFrame_Blockable>() : nullptr;
    if (!window) return;
    // At 30 frames per second, frame 20 with offset 5 and blockFrame 15 gives a window from 0.5 to
    // 1.0 seconds.
    m_fBlockableBeginTime = Number::FromInt(window->frame - beginFrameOffset) / framerate;
    m_fBlockableEndTime = m_fBlockableBeginTime + Number::FromInt(window->blockFrame) / framerate;
}

}  // namespace hc
