// The shot clock. It stands beside the attacking side's score, and has a face for either side.
#pragma once

#include "stage/objects/Component.h"

namespace hc {

class Label;

class UTimeCounter24 : public Component {
public:
    // `invalidate` writes the number even if the second is the same.
    void UpdateTime(float time, bool invalidate);
    void RightOrLeft(bool isRight);
    // Red for the last three seconds.
    static void SetTimeLabel(Label* label, int seconds);

private:
    float _preTime = 0;
};

}  // namespace hc
