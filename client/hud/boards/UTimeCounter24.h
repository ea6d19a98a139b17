// The shot clock. It is shown beside the attacking side's score, and has one design for the left and one for the right.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class Label;

class UTimeCounter24 : public Component {
public:
    // Updates the number when a new second begins, or if `invalidate` is set.
    void UpdateTime(float time, bool invalidate);
    void RightOrLeft(bool isRight);
    // Shows the seconds, the last three in red.
    static void SetTimeLabel(Label* label, int seconds);

private:
    float _preTime = 0;
};

}  // namespace hc
