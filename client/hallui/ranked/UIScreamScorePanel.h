// Shows the scream score, as a dial or as a plain bar. The score grows with good play in ranked matches. From a certain
// score on, it saves the player from a demotion. When the dial is full, he gets a star.
#pragma once

#include <cstdint>

#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class UIScreamScorePanel : public Component {
public:
    // Values of UseType. In the hall, the dial shows the current score and a button for the rules. In a match result,
    // it first shows the score before the match.
    static constexpr int32_t kInHall = 0, kInResult = 1;
    int32_t UseType = kInHall;

    void Refresh();
    // Moves the dial from the score before the match to the new score. If the player gets a star, the dial moves to its
    // maximum instead.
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
    // Updates the ring, the pointer and the number.
    void ShowScore(float score);

    Colour _defaultColor;
    float _maxScore = 0, _protectScore = 0;
};

class UIScreamScoreProgessBar : public Component {
protected:
    void OnEnabled() override;
};

}  // namespace hc
