#include "client/ui/widgets/LabelFlashAnimation.h"

#include "base/Debug.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Label.h"

namespace hc {

bool LabelFlashAnimation::CheckLabel() const {
    const bool hasOne = object().GetComponent<Label>() != nullptr;
    if (!hasOne) Debug::LogError("此动画只能用于Label");
    return hasOne;
}

void LabelFlashAnimation::Play(const Colour& colour, std::function<void()> onFinished) {
    if (!CheckLabel() || !hasChanged) return;
    finishCB = std::move(onFinished);
    if (std::exchange(isPlaying, true)) return;
    const Colour orgColor = TweenColour::Get(object());
    TweenTo(3, colour, [this, orgColor] { TweenTo(1, orgColor, [this] { Finish(); }); });
}

// Starts both tweens. The colour's tween is added to the object first, and so is updated first. So it has finished when
// the scale's tween reports its end.
void LabelFlashAnimation::TweenTo(float scale, const Colour& colour, std::function<void()> then) {
    constexpr float kSeconds = 0.2f;
    TweenColour::Begin(object(), kSeconds, colour);
    m_arrived = TweenScale::Begin(object(), kSeconds, {scale, scale, 1}).onFinished.Add(std::move(then));
}

void LabelFlashAnimation::Finish() {
    isPlaying = hasChanged = false;
    m_arrived = {};
    if (const auto told = std::exchange(finishCB, {})) told();
}

}  // namespace hc
