/*
 * Sums up the rates of single frames until m_waited reaches `frequency`, when Sample() turns the
 * sum into text and starts again; OnWindow() draws the text while m_isShown is set.
 */
#include "client/debug/windows/HUDFPS.h"

#include <algorithm>

#include "client/debug/log/Controls.h"

namespace hc {

void HUDFPS::OnUpdate(const StageTime& time) {
    if (time.realDelta <= 0) return;
    accum += static_cast<float>(1 / time.realDelta);
    ++frames;
    m_waited += time.delta;
    if (m_waited >= frequency) Sample();
}

void HUDFPS::Sample() {
    constexpr float kStuck = 5;
    // The mean of the rates, not frames per elapsed time: frames of 0.01 and 0.04 seconds give
    // (100 + 25) / 2 = 62.5, not 40.
    const float fps = accum / static_cast<float>(frames);
    m_text = Format("{0:F" + std::to_string(std::clamp(nbDecimal, 0, 10)) + "}", fps);
    if (fps <= kStuck) {
        if (fpsNotLockCheckCount == kSamplesUntilShown) m_isShown = false;
    } else if (--fpsNotLockCheckCount <= 0) {
        m_isShown = true;
        fpsNotLockCheckCount = kSamplesUntilShown;
    }
    accum = 0;
    frames = 0;
    m_waited = 0;
}

void HUDFPS::OnWindow() {
    if (!m_isShown) return;
    controls::Badge("FPS", m_text + " FPS", {place.x, place.y}, {size.x, size.y}, updateColor ? color : tints::kWhite,
                    allowDrag);
}

}  // namespace hc
