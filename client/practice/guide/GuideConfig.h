// The tables of the guides that lead a new player through the hall, the game's main menu. A module is a chain of steps;
// each step points at a control on a screen and explains it. Names of screens and controls are paths below the base
// panel.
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
    std::string uiName;                         // screen on which the module starts
    std::vector<ConditionType> conditionTypes;  // conditions for starting the module
    std::vector<std::string> conditionParams;
    uint32_t firstStep = 0;
    uint32_t endStep = 0;      // step that completes the module; 0: the last one
    uint32_t restartStep = 0;  // first step after an interruption; 0: the module isn't resumed
    std::string linkID;
    uint32_t linkSubID = 0;
    uint32_t nextModule = 0;
    std::vector<ConditionType> skipConditions;
    std::vector<std::string> skipConditionParams;
    // Name of the group to which the module belongs; empty if it belongs to none. The modules of a group are completed
    // only together (GuideSystem.h).
    std::string resetModuleType;
    std::vector<ConditionType> achieveConditions;  // the module has achieved its goal if one of these holds
    std::vector<std::string> achieveConditionParams;
    std::vector<std::string> skipModuleSteps;  // quitting the game in one of these steps completes the module
};

struct GuideStep {
    using CompleteCondition = GuideCompleteCondition;
    using TipArrowType = GuideTipArrow;

    bool EndsBy(CompleteCondition condition) const;

    uint32_t ID = 0;
    uint32_t nextStep = 0;
    std::string uiName;  // screen that must be visible for the step to run
    // The control that is highlighted by a hole in the mask. An entry "Light" before the control makes the mask
    // invisible. The entry "All" instead of a control means that there is no hole.
    std::vector<std::string> highlightCtrls;
    std::vector<ControlEffect> ctrlEffects;  // hints on the highlighted control
    std::string highlightButton;
    std::vector<ControlEffect> buttonEffects;
    std::vector<Vector2> effectPos;
    std::vector<Vector3> effectsRotation;
    std::vector<std::string> disabledButtons;
    std::string tipText;
    TipArrowType tipArrowType = TipArrowType::None;
    float tipArrowOffset = 0;
    std::string tipButtonText;  // "\NEXT" shows a symbol for "go on" instead of a button
    std::string secondButtonText;
    Vector2 tipPos;
    Vector3 tipRotation;
    std::string instructor;
    Vector2 instructorPos;
    std::vector<CompleteCondition> conditions;
    std::string linkID;  // screen that opens when the step ends
    uint32_t linkSubID = 0;
    std::string specialFunc;  // function of GuideSystem, or Lua code, that runs instead of showing a tip
    std::string specialFuncParam;
    float pauseTime = 0;
    std::string closeCompleteUIName;
};

class GuideConfig : public ConfigBase {
public:
    GuideConfig();
    // Both functions add their rows to the existing ones.
    void ReadModules(std::string_view text);
    void ReadSteps(std::string_view text);

    // Returns nullptr for a screen without modules.
    const std::vector<const GuideModule*>* GetModules(const std::string& uiName) const;
    // Both functions log an error and return nullptr if the id is unknown. GetStep(0) logs nothing, because 0 means "no
    // step".
    const GuideModule* GetModule(uint32_t ID) const;
    const GuideStep* GetStep(uint32_t ID) const;
    bool isSpecialModule(uint32_t ID) const;
    // Returns all modules of the given module's group. `nextModuleId` is set to the highest id among the modules that
    // follow them.
    std::vector<const GuideModule*> GetSameTypeModules(uint32_t moduleId, uint32_t& nextModuleId) const;

    OrderedMap<uint32_t, GuideModule> modules;
    OrderedMap<uint32_t, GuideStep> steps;

private:
    OrderedMap<std::string, std::vector<const GuideModule*>> uiGuideMap;
};

}  // namespace hc
