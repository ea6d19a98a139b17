// One team's score on the HUD. The digits are a UScore, on which a new number lands.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class UScore;

class ScoreBoard_new : public Component {
public:
    // Once, before the first score.
    void Initialize();
    void Refresh(int32_t score);

    // What the views tell every kind of board; this one looks the same whatever they are.
    std::string spritePrefix = "gameInterface_figure_black";
    int32_t winScore = 0;
    int32_t gap = 0;
    int32_t digitCount = 1;
    bool isLeft = false;

private:
    Ref<UScore> m_digits;
};

}  // namespace hc
