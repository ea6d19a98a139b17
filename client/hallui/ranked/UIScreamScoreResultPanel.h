// The scream points of a ranked match: a line for each achievement, the dial that the points fill, and the effects of a
// star that they win or save. QualifyingResultManager starts the animations.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/EnumNames.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Grid;
class ParticleSystem;
class UIScreamScorePanel;

enum class AchiveType {
    MVP = 1,
    SCORE_KING,
    BLOCK_KING,
    STEAL_KING,
    ASSIST_KING,
    REBOUND_KING,
    TWO_WIN,
    THREE_WIN,
    FOUR_WIN,
    FIVE_WIN_UP,
    TWO_GRADE,
    THREE_GRADE_UP,
    NOT_PASSIVE,
    CRITICAL_SHOOT,
    PICK_AND_ROLL,
    OPEN_PASS
};
HC_ENUM_NAMES(AchiveType, MVP, SCORE_KING, BLOCK_KING, STEAL_KING, ASSIST_KING, REBOUND_KING, TWO_WIN, THREE_WIN,
              FOUR_WIN, FIVE_WIN_UP, TWO_GRADE, THREE_GRADE_UP, NOT_PASSIVE, CRITICAL_SHOOT, PICK_AND_ROLL, OPEN_PASS)

// A line for one achievement and its points. It is invisible at first.
class ScreamScoreAchiveItem : public Component {
public:
    static constexpr float kSlide = 80;

    void SetNum(uint32_t points);
    void SetScoreLabel(const std::string& text);
    void SetAlpha(float alpha);
    void Play();

protected:
    void OnCreated() override { SetAlpha(0); }
};

class UIScreamScoreResultPanel : public Component {
public:
    Routine PlayAchivementListAnimation();
    Routine PlayScoreProcessAnimation(bool isProtectMode);
    Routine GenerateStarAnimtion();
    Routine MoveStarAnimtion(Vector3 target);  // `target` is in world space
    Routine PlayProtecdAnimation();
    void RefreshScreamPanel();
    // Shows all lines and the new score immediately, without animations.
    void SkipAnimationShow();

protected:
    void OnCreated() override;

private:
    using Lines = std::vector<Ref<ScreamScoreAchiveItem>>;

    void ParseData();
    Lines CreateItem();
    Routine _ShowAchiveAnimtion(Lines lines);

    Ref<SceneObject> _totalNode;
    Ref<UIScreamScorePanel> _screamPanel;
    Ref<Grid> _screamGrid;
    Ref<ParticleSystem> _explosionEffect, _starMoveEffect, _danProtectFlashEffect, _danProtectExposionEffect;
    Vector3 _grideDefaultPostion;
    uint32_t totalScore = 0;
    std::vector<std::pair<AchiveType, uint32_t>> achiveList;
};

}  // namespace hc
