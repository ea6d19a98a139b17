// The scream score fills with fine play in ranked matches. From one mark on it saves the player from a demotion, and when
// it is full it gives a star. It is shown as a dial, or as a plain bar.
#pragma once

#include <cstdint>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class UIScreamScorePanel : public Component {
public:
    // In the hall it shows the present score and its rule; in a result the score before the match.
    static constexpr int32_t kInHall = 0, kInResult = 1;
    int32_t UseType = kInHall;

    void Refresh();
    // From the score before the match to the new one, or to the end when a star is coming for it.
    Routine PlayScoreProcessAnimation(bool isProtectMode);
    void SkipAnimationShow();

protected:
    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

private:
    Routine _PlayAnimation(float from, float to);
    void _UpdateScreamScoreInfo(float score);
    void _UpdateLabelDans();
    void _UpdateScoreProtectLabel(float score);
    // Ring, pointer and number.
    void ShowScore(float score);

    Colour _defaultColor;
    float _maxScore = 0, _protectScore = 0;
};

class UIScreamScoreProgessBar : public Component {
protected:
    void OnEnabled() override;
};

}  // namespace hc
