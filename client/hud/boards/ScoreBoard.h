// A scoreboard with one sprite per digit, such as "12/21": the score and, if it is set, the winning score. With
// `isLeft` it extends from its object's position to the left, otherwise to the right.
// The HUD uses ScoreBoard_new instead.
#pragma once

#include <string>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class Sprite;

class ScoreBoard : public Component {
public:
    std::string spritePrefix = "gameInterface_figure_black";
    int32_t winScore = 0;  // the score that wins the match; 0: not shown
    int32_t curScore = 0;
    int32_t digitCount = 0;  // minimum number of digits in each score
    bool isLeft = false;
    bool bgVisible = false;
    int32_t gap = 0;  // distance between two sprites

protected:
    void OnStarted() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    std::vector<std::string> SpriteSuffixes() const;
    Sprite& SpriteAt(size_t index);

    std::vector<Ref<Sprite>> digitSprites;
};

}  // namespace hc
