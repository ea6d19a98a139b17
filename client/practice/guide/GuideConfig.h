// The guides of the hall: modules, each a chain of steps that point at something on a screen and say a word about it.
// Names of screens and controls are paths below the base panel.
#pragma once

#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "client/halltables/ConditionType.h"
#include "matchcore/config/ConfigBase.h"
#include "stage/maths/Vector.h"

namespace hc {

enum class ControlEffect : int32_t { Finger = 1, LeftArrow, RightArrow, TopArrow, BottomArrow, Halo, BlinkArea };
HC_ENUM_NAMES(ControlEffect, Finger, LeftArrow, RightArrow, TopArrow, BottomArrow, Halo, BlinkArea)

enum class GuideCompleteCondition : int32_t {
    None,
    ClickHighlightButton,
    ClickTipButton,
    ClickAnywhere,
    Delay3Seconds,
    AfterFunc,
    EndWithUI
};
HC_ENUM_NAMES(GuideCompleteCondition, None, ClickHighlightButton, ClickTipButton, ClickAnywhere, Delay3Seconds,
              AfterFunc, EndWithUI)

enum class GuideTipArrow : int32_t { None, Top, Bottom, Left, Right };
HC_ENUM_NAMES(GuideTipArrow, None, Top, Bottom, Left, Right)

struct GuideModule {
    uint32_t ID = 0;
    std::string uiName;                         // where it starts,
    std::vector<ConditionType> conditionTypes;  // and when
    std::vector<std::string> conditionParams;
    uint32_t firstStep = 0;
    uint32_t endStep = 0;      // completes it; 0: the last of the chain
    uint32_t restartStep = 0;  // after an interruption; 0: it is not taken up again
    std::string linkID;
    uint32_t linkSubID = 0;
    uint32_t nextModule = 0;
    std::vector<ConditionType> skipConditions;
    std::vector<std::string> skipConditionParams;
    std::string resetModuleType;  // a group of modules that count only together
    std::vector<ConditionType> achieveConditions;
    std::vector<std::string> achieveConditionParams;
    std::vector<std::string> skipModuleSteps;  // whoever quits the game in one of these has done the module
};

struct GuideStep {
    using CompleteCondition = GuideCompleteCondition;
    using TipArrowType = GuideTipArrow;

    bool EndsBy(CompleteCondition condition) const;

    uint32_t ID = 0;
    uint32_t nextStep = 0;
    std::string uiName;                       // must be seen for the step to run
    std::vector<std::string> highlightCtrls;  // first "All": no mask; first "Light": one that doesn't darken
    std::vector<ControlEffect> ctrlEffects;
    std::string highlightButton;
    std::vector<ControlEffect> buttonEffects;
    std::vector<Vector2> effectPos;
    std::vector<Vector3> effectsRotation;
    std::vector<std::string> disabledButtons;
    std::string tipText;
    TipArrowType tipArrowType = TipArrowType::None;
    float tipArrowOffset = 0;
    std::string tipButtonText;  // or "\NEXT" for the mark that says "go on"
    std::string secondButtonText;
    Vector2 tipPos;
    Vector3 tipRotation;
    std::string instructor;
    Vector2 instructorPos;
    std::vector<CompleteCondition> conditions;
    std::string linkID;  // opens when the step ends
    uint32_t linkSubID = 0;
    std::string specialFunc;  // in place of all that is shown: one of the runner's functions, or a script's text
    std::string specialFuncParam;
    float pauseTime = 0;
    std::string closeCompleteUIName;
};

class GuideConfig : public ConfigBase {
public:
    GuideConfig();
    // Both add to what is there.
    void ReadModules(std::string_view text);
    void ReadSteps(std::string_view text);

    // None for a screen without any.
    const std::vector<const GuideModule*>* GetModules(const std::string& uiName) const;
    // None, with an error in the log; but the step 0 is simply none.
    const GuideModule* GetModule(uint32_t ID) const;
    const GuideStep* GetStep(uint32_t ID) const;
    bool isSpecialModule(uint32_t ID) const;
    // Its whole group, and the highest module that one of them leads to.
    std::vector<const GuideModule*> GetSameTypeModules(uint32_t moduleId, uint32_t& nextModuleId) const;

    OrderedMap<uint32_t, GuideModule> modules;
    OrderedMap<uint32_t, GuideStep> steps;

private:
    OrderedMap<std::string, std::vector<const GuideModule*>> uiGuideMap;
};

}  // namespace hc
