// A score board made of single sprites, "12/21": the score and, if there is one, what it takes to win. It grows away
// from its object: to the left for the left side, else to the right.
#pragma once

#include <string>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class Sprite;

class ScoreBoard : public Component {
public:
    std::string spritePrefix = "gameInterface_figure_black";
    int32_t winScore = 0;  // 0: none
    int32_t curScore = 0;
    int32_t digitCount = 0;  // at least, in each number
    bool isLeft = false;
    bool bgVisible = false;
    int32_t gap = 0;  // between two sprites

protected:
    void OnStarted() override;
    void OnLateUpdate(const StageTime& time) override;

private:
    std::vector<std::string> SuffixesOutwards() const;
    Sprite& SpriteAt(size_t index);

    std::vector<Ref<Sprite>> digitSprites;
};

}  // namespace hc
