/*
 * Binds the practice module to the names that scripts and XML templates use: guide, unlock
 * conditions, practice tables, drills and lesson widgets. DescribePractice() runs one helper for
 * each area, and each helper chains calls on the description of a class. Members and functions are
 * bound directly where possible. Lambdas step in to choose an overload, to forward a call to
 * another object, or to turn a result into one that a script can test. GuideSystem and
 * ConditionValidator are single objects, so their "New" hands out the existing instance. A base
 * class is described before the classes that name it as their base.
 */
#include "client/practice/DescribePractice.h"

#include "base/Find.h"
#include "client/halltables/DescribeTable.h"
#include "client/halltables/FunctionConditionConfig.h"
#include "client/halltables/PractiseConfig.h"
#include "client/practice/drills/BallDrills.h"
#include "client/practice/drills/DuelDrills.h"
#include "client/practice/guide/ConditionValidator.h"
#include "client/practice/guide/GuideConfig.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/practice/tutorial/PractiseStepConfig.h"
#include "client/practice/widgets/Hints.h"
#include "client/practice/widgets/PractiseCards.h"
#include "client/practice/widgets/UIPlayPlot.h"
#include "stage/objects/Describe.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

void DescribeGuideRows() {
    // Scripts need these values by name, because the guide's "AddControlEffect" takes a list of
    // them.
    ClassInfo::DescribeEnum<ControlEffect>("ControlEffect");
    DescribeRow<GuideModule>("GuideModule")
        .HC_MEMBERS(GuideModule, ID, uiName, conditionTypes, conditionParams, firstStep, endStep, restartStep, linkID,
                    linkSubID, nextModule, skipConditions, skipConditionParams, resetModuleType, achieveConditions,
                    achieveConditionParams, skipModuleSteps);
    DescribeRow<GuideStep>("GuideStep")
        .HC_MEMBERS(GuideStep, ID, nextStep, uiName, highlightCtrls, ctrlEffects, highlightButton, buttonEffects,
                    effectPos, effectsRotation, disabledButtons)
        .HC_MEMBERS(GuideStep, tipText, tipArrowType, tipArrowOffset, tipButtonText, secondButtonText, tipPos,
                    tipRotation, instructor, instructorPos)
        .HC_MEMBERS(GuideStep, conditions, linkID, linkSubID, specialFunc, specialFuncParam, pauseTime,
                    closeCompleteUIName);
    // The braces after a function hold the names of its parameters, in order. "out nextModuleId"
    // marks a parameter through which GetSameTypeModules() hands back a second result.
    DescribeTable<GuideConfig>("GuideConfig")
        .HC_MEMBERS(GuideConfig, modules, steps)
        .Function<&GuideConfig::GetModules>("GetModules", {"uiName"})
        .Function<&GuideConfig::GetModule>("GetModule", {"ID"})
        .Function<&GuideConfig::GetStep>("GetStep", {"ID"})
        .Function<&GuideConfig::isSpecialModule>("isSpecialModule", {"ID"})
        .Function<&GuideConfig::GetSameTypeModules>("GetSameTypeModules", {"moduleId", "out nextModuleId"});
}

// Scripts see one object, although part of the work is done by guide.overlay: guideHiding,
// "ShowTip" and "AddControlEffect" are forwarded there by lambdas. "ReqBeginGuide" is registered
// twice, once for a UI's name and once for an id with a debug flag. The lambdas' parameter lists
// pick the C++ overload, and only the second form returns a result to the script.
void DescribeGuideSystem() {
    using Guide = GuideSystem;
    ClassInfo::Describe<Guide>("GuideSystem")
        .ForScripts()
        .Function("New", [] { return &Guide::Instance(); })
        .HC_GETTERS(Guide, curModule, curStep, requestingBeingGuide)
        .Property(
            "guideHiding", [](const Guide& guide) { return guide.overlay.guideHiding; },
            [](Guide& guide, bool isHiding) { guide.overlay.guideHiding = isHiding; })
        .HC_FUNCTIONS(Guide, Init, Update, OnLevelWasLoaded, ModuleClear, CloseHandle, SendBeginGuideReq, ReqEndGuide,
                      RegisterPauseTimeFunc, BeginGuideHandler, EndGuideHandler)
        .HC_FUNCTIONS(Guide, SendAchieveConditionModulesBegin, SendAchieveConditionModulesEnd, SendAcheModuleIds)
        .HC_FUNCTIONS(Guide, BeginPractiseGuide, BeginSkillCastGuide, ShowLastRoleAcquire, ShowSkillBox,
                      ShowLearnRuleDlg, ListenRuleGuide, ShowRewardPreview, ShowMatchRulePopup, ShowGuideIsKnowPanel)
        // In scripts, this only stops the guide and clears its data. It can't destroy the object, because a running
        // step may make this call.
        .Function("Destroy",
                  [](Guide& guide) {
                      // The guide stops first. Then an empty function replaces the one that a
                      // script may have registered for pauses, so that the guide, which lives on,
                      // no longer holds on to it.
                      guide.OnLeavingGame();
                      guide.RegisterPauseTimeFunc({});
                  })
        .Function("ReqBeginGuide", [](Guide& guide, const std::string& uiName) { guide.ReqBeginGuide(uiName); })
        .Function("ReqBeginGuide", [](Guide& guide, uint32_t id, bool debug) { return guide.ReqBeginGuide(id, debug); })
        .Function("ShowTip", [](Guide& guide, const GuideStep& step) { guide.overlay.ShowTip(step); })
        .Function(
            "AddControlEffect",
            [](Guide& guide, const std::vector<ControlEffect>& effects, const std::optional<std::vector<Vector2>>& pos,
               const std::optional<std::vector<Vector3>>& rotations, Transform& node, Widget* control) {
                // A script may leave out positions and rotations. The overlay then gets empty
                // lists, so it has to cope with fewer entries than there are effects. Scripts pass
                // the node's Transform, while the overlay works with the object that owns it.
                guide.overlay.AddControlEffect(effects, pos.value_or(std::vector<Vector2>()),
                                               rotations.value_or(std::vector<Vector3>()), node.object(), control);
            });
}

// Adds a function for each condition type that has a check: "ValidateCaptainLevel" for CaptainLevel, and so on.
template <size_t... types>
void DescribeChecks(ClassInfo::Description<ConditionValidator> description, std::index_sequence<types...>) {
    // The names are static because Function() gets only a pointer to their text: this way the
    // pointer stays valid until the program ends, whether or not the text is copied. The pack
    // counts up from 0, so the name of a type stands at the index of its enum value.
    static const std::array<std::string, sizeof...(types)> kNames = {
        ("Validate" + EnumText(static_cast<ConditionType>(types)))...};
    // The type is a template parameter, not an argument, so the inner lambda can use it without
    // capturing anything. That is why the types come as an index sequence and not from a loop. A
    // type that isn't in ConditionValidator::checks() is skipped, and scripts then find no
    // function for it.
    const auto describe = [&]<ConditionType type>() {
        if (!FindBy(ConditionValidator::checks(), &ConditionValidator::Check::type, type)) return;
        description.Function(
            kNames[static_cast<size_t>(type)].c_str(),
            [](ConditionValidator& validator, const std::string& param) { return validator.Validate(type, param); });
    };
    (describe.template operator()<static_cast<ConditionType>(types)>(), ...);
}

void DescribeConditions() {
    using Validator = ConditionValidator;
    using Locks = FunctionConditionConfig;
    // The description with the general functions is built first and then handed to
    // DescribeChecks(), which adds one function for each check. The sequence runs from 0 to one
    // less than the size of EnumTable, so a ConditionType with a value outside this range would
    // get no function of its own.
    DescribeChecks(
        ClassInfo::Describe<Validator>("ConditionValidator")
            .ForScripts()
            .Function("New", [] { return &Validator::Instance(); })
            .HC_FUNCTIONS(Validator, Destroy)
            .Function("Validate", [](Validator& validator, ConditionType type,
                                     const std::string& param) { return validator.Validate(type, param); })
            .Function("Validate", [](Validator& validator, const std::vector<ConditionType>& types,
                                     const std::vector<std::string>& params,
                                     bool matchAnyOne) { return validator.Validate(types, params, matchAnyOne); }),
        std::make_index_sequence<EnumTable(ConditionType()).size()>());

    ClassInfo::DescribeEnum<ConditionType>("ConditionType");
    DescribeRow<FuncCondition>("FuncCondition")
        .HC_MEMBERS(FuncCondition, name, conditionTypes, conditionParams, lockTip, unlockTip);
    // "ValidateFunc" takes either a feature's name or its row. Only the name has to be looked up,
    // so the version for a row ignores the table. The checks themselves are in FeatureLocks, which
    // gets the table as an argument.
    DescribeTable<Locks>("FunctionConditionConfig")
        .Function<&Locks::GetFuncCondition>("GetFuncCondition", {"name"})
        .Function("GetFuncConditions",
                  [](const Locks& table, ConditionType type) {
                      // The list is a local object, so moving it into the result below can't empty
                      // anything in the table.
                      std::vector<FuncCondition> features = table.GetFuncConditions(type);
                      // Scripts get nil instead of an empty list, so they can test the result
                      // directly, but they must do so before they loop over it.
                      return features.empty() ? std::nullopt : std::optional(std::move(features));
                  },
                  {"type"})
        .Function<&Locks::GetLockTip>("GetLockTip", {"name"})
        .Function<&Locks::GetUnlockLevel>("GetUnlockLevel", {"name"})
        .Function("ValidateFunc",
                  [](Locks& table, const std::string& name) { return FeatureLocks::ValidateFunc(table, name); },
                  {"name"})
        .Function("ValidateFunc",
                  [](Locks&, const FuncCondition& feature) { return FeatureLocks::ValidateFunc(feature); }, {"feature"})
        .Function("ValidateFuncByName",
                  [](Locks& table, const std::string& name) { return FeatureLocks::ValidateFuncByName(table, name); },
                  {"name"});
}

// Returns an iterator for a script's loop: each call returns the next row, and nil after the last.
template <class Table>
auto Enumerated(const Table& table) {
    using Row = std::remove_cvref_t<decltype(table.configs.begin()->second)>;
    // The lambda owns a copy of the rows and its own position. Two loops over the same table
    // therefore don't disturb each other, and a loop doesn't depend on the table staying
    // unchanged; the price is one copy for each loop. With two rows, the calls return row 0, row 1
    // and then nullopt. The position stays at 2, so further calls return nullopt as well.
    return std::function<std::optional<Row>()>([rows = table.configs, place = size_t(0)]() mutable {
        return place < rows.size() ? std::optional(rows.At(place++).second) : std::nullopt;
    });
}

void DescribePracticeTables() {
    // Scripts see the enum as nested in PractiseData, although in C++ it is a type of its own.
    ClassInfo::DescribeEnum<PractiseType>("PractiseData.Type");
    DescribeRow<PractiseData>("PractiseData")
        .HC_MEMBERS(PractiseData, ID, type, diffcult, title, intro, tips, num_total, num_complete, self_id, npc_id,
                    scene, complete_sound, failed_sound, awards, is_activity);
    // Enumerated() is a free function that takes the table as its first argument, so it can be
    // bound like a method. Each table type needs its own instance of the template.
    DescribeTable<PractiseConfig>("PractiseConfig")
        .HC_MEMBERS(PractiseConfig, configs)
        .HC_GETTERS(PractiseConfig, Count)
        .Function<&PractiseConfig::GetConfig>("GetConfig", {"id"})
        .Function<&Enumerated<PractiseConfig>>("GetEnumerator");
    DescribeRow<PracticePveData>("PracticePveData").HC_MEMBERS(PracticePveData, ID, gamemode, awardpack);
    DescribeTable<PracticePveConfig>("PracticePveConfig")
        .HC_MEMBERS(PracticePveConfig, configs)
        .HC_GETTERS(PracticePveConfig, Count)
        .Function<&PracticePveConfig::GetConfig>("GetConfig", {"id"})
        .Function<&Enumerated<PracticePveConfig>>("GetEnumerator");
    DescribeRow<PractiseStep>("PractiseStep")
        .HC_MEMBERS(PractiseStep, ID, name, next, failNext, dialog, voiceover, tip, timeScale);
    // The table holds two separate sets of steps. Each has its own function for the first step and
    // its own lookup by id, so an id from `steps` has to go to GetStep() and one from `ruleSteps`
    // to GetRuleStep().
    DescribeTable<PractiseStepConfig>("PractiseStepConfig")
        .HC_MEMBERS(PractiseStepConfig, steps, ruleSteps)
        .HC_FUNCTIONS(PractiseStepConfig, GetFirstStep, GetRuleFirstStep)
        .Function<&PractiseStepConfig::GetStep>("GetStep", {"id"})
        .Function<&PractiseStepConfig::GetRuleStep>("GetRuleStep", {"id"});
}

// Registers the drills, because the scripts of the hall (the main menu) read the result of a drill with objectives.
void DescribeDrills() {
    // The results that scripts read are getters of the base class. The drills below only name it
    // as their base and add nothing, so a new drill with objectives needs just one more such line.
    // PractiseBehaviourMove isn't listed: it ends when the pupil reaches his goal, without a call
    // of FinishObjective().
    DescribeComponent<PractiseBehaviour>("PractiseBehaviour")
        .ForScripts()
        .HC_GETTERS(PractiseBehaviour, practise, isFinishing, states, num_complete);
    DescribeComponent<PractiseBehaviourPass, PractiseBehaviour>("PractiseBehaviourPass");
    DescribeComponent<PractiseBehaviourShoot, PractiseBehaviour>("PractiseBehaviourShoot");
    DescribeComponent<PractiseBehaviourLayupDunk, PractiseBehaviour>("PractiseBehaviourLayupDunk");
    DescribeComponent<PractiseBehaviourBlock, PractiseBehaviour>("PractiseBehaviourBlock");
    DescribeComponent<PractiseBehaviourRebound, PractiseBehaviour>("PractiseBehaviourRebound");
}

void DescribeLessonWidgets() {
    DescribeComponent<UIPlayPlot>("UIPlayPlot");
    DescribeComponent<TouchGuideUp>("TouchGuideUp")
        .HC_MEMBERS(TouchGuideUp, fingerNormal, fingerClick, pointNormal, pointClick)
        .HC_FUNCTIONS(TouchGuideUp, Click, Normal)
        .ForScripts()
        .HC_PROPERTIES(TouchGuideUp, angle);
    // PractiseItem and PractiseResult build on this card, so practise_id is described only here.
    DescribeComponent<PractiseCard>("PractiseCard").ForScripts().HC_PROPERTIES(PractiseCard, practise_id);
    DescribeComponent<PractiseItem, PractiseCard>("PractiseItem")
        .ForScripts()
        .HC_PROPERTIES(PractiseItem, completed)
        .HC_MEMBERS(PractiseItem, onEnter);
    DescribeComponent<PractiseResult, PractiseCard>("PractiseResult")
        .ForScripts()
        .HC_PROPERTIES(PractiseResult, completed, states, num_complete)
        .HC_MEMBERS(PractiseResult, onOK, onRestart, onClose);
}

}  // namespace

void DescribePractice() {
    DescribeGuideRows();
    DescribeGuideSystem();
    DescribeConditions();
    DescribePracticeTables();
    DescribeDrills();
    DescribeLessonWidgets();
}

}  // namespace hc
