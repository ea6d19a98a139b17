// One team's score on the HUD. A UScore draws the digits, and animates each change.
#pragma once

#include <string>

#include "stage/objects/Component.h"

namespace hc {

class UScore;

class ScoreBoard_new : public Component {
public:
    // Creates the digits. Call this before the first Refresh().
    void Initialize();
    void Refresh(int32_t score);

    // The HUD and the match views set these, but they have no effect.
    std::string spritePrefix = "gameInterface_figure_black";
    int32_t winScore = 0;
    int32_t gap = 0;
    int32_t digitCount = 1;
    bool isLeft = false;

private:
    Ref<UScore> m_digits;
};

}  // namespace hc
