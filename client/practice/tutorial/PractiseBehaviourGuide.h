// The first match of a new account, played as a chain of steps from a table (PractiseStepConfig.h). After each
// simulation turn:
//
//     check the running step's conditions -> end the step if one of them holds -> run the next step
//
// A step may pause the match. Then only a tap on its tip, or the button that the step waits for, ends the pause.
//
// PractiseBehaviourGuide.cpp runs the chain and shows texts and effects. StepControl.cpp applies a step to the match,
// and StepConditions.cpp checks its conditions.
#pragma once

#include <functional>

#include "client/practice/match/MatchPause.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/practice/tutorial/ObjectivePane.h"
#include "client/practice/tutorial/PractiseStepConfig.h"
#include "matchcore/terms/MatchListeners.h"

namespace hc {

class Button;
class GuideTip;
class PlayerState;
class UIPlayPlot;
struct TurnInfo;

class PractiseBehaviourGuide : public PractiseBehaviour, public IMatchStateListener {
public:
    static constexpr float DIALOG_DELAY = 7;
    static constexpr const char* kMarkers = "Prefab/DynObject/PracticeMarkers";

    // Returns nullptr between two steps, and after the last one.
    const PractiseStep* curStep() const { return m_step; }
    // Returns what the running step wants a player to do.
    PractiseStepBehaviourType GetBehaviour(int index) const;
    // Returns whether a condition holds. Only supports the types that are checked after each simulation turn.
    bool Holds(const StepCondition& condition) const;

    bool isGuide() const override { return true; }
    void GameUpdate(IM::Number deltaTime) override;
    AIStateType GetInitialAIState() const override { return AIStateType::ePractiseGuide_Idle; }
    bool ResetPlayerPos() override { return true; }
    IM::PrecNumber AdjustShootRate(Player& shooter, IM::PrecNumber rate) const override;
    IM::Number AdjustBlockRate(Player& shooter, Player& blocker, IM::Number rate) const override;
    IM::Number AdjustCrossRate(Player* crosser, Player* defender, IM::Number rate) const override;
    IM::Vector3 AdjustBlockPresetPosition(Player& blocker) const override;
    const ShootSolution* GetShootSolution(Player& shooter) const override;
    bool IsCommandValid(Command command) const override;
    bool EnableSwitchRole() const override { return step().enableSwitchRole == 1; }
    bool EnableGoalState() const override { return step().enableGoalState == 1; }
    void OnCreateUIController(UController& controller) override;

    void OnEnterState(MatchState* lastState, MatchState* state) override;

protected:
    void OnMatchSetted() override;
    void OnFirstStart() override;
    void OnStart() override;
    void ViewUpdate(float seconds) override;

    virtual const PractiseStep* GetFirstStep() const;
    virtual const PractiseStep* GetStep(uint32_t id) const;
    virtual Routine Step_Over();
    static void RequestCreateStep();

private:
    // Returns the running step, or an empty one between two steps.
    const PractiseStep& step() const;
    bool isWaiting() const { return m_step && !stepFinished; }
    // Both functions log an error and return nullptr if there is no such player or object.
    Player* GetPlayer(int index) const;
    SceneObject* GetSceneObject(const std::string& name) const;

    // ---- running the steps
    void CreateWidgets();
    void ListObjectives();
    void RunStep();
    void EndStep();
    void CountEndOfStep() const;
    void StartObjective();
    void EndObjective();
    Routine StartNextObjectiveAfter(float seconds);
    Routine CloseObjPaneLater();

    // ---- what a step shows
    void ShowDialog();
    void PlaySound();
    void ShowVoiceover();
    void PlayTrack();
    void SetActionHint();
    void SetScreenEffect();
    void SetSceneEffect();
    void SetSceneTip();
    void SetTimeScale();
    void SetCameraTarget();
    void ClearPresentation();
    void RestoreTimeScale();

    // ---- what a step does to the match
    void SetUpPlayers();
    void GameBegin();
    void Timing();
    void SetOppo();
    void SetCanPick();
    void SetVisibility();
    void SetBallOwner();
    void PositionObjects();
    void OrientateObjects();
    void SetZoneConstrain();
    void SetBehaviour();
    void SetUserControlled(Player& player);
    void SetAIControlled(Player& player, const PractiseStepBehaviour& behaviour);
    void SetDisabledAction(bool isDisabled);

    // ---- what a step waits for
    void ListenToMatch();
    void PollConditions();
    // Ends the step if it has a condition of type `kind` for which `holds` returns true. Without `holds`, any condition
    // of that type ends the step. Fail conditions are checked first.
    void ValidateCondition(PractiseStepCondition kind, const std::function<bool(const StepCondition&)>& holds = {});
    void ValidateForPlayer(PractiseStepCondition kind, const Player* player);
    bool IsInDistance(const Player& player, const StepCondition& condition) const;
    void OnPlayerStateChanged(const PlayerState& state);
    void OnNewTurn(const TurnInfo& turn);
    void OnPlotNext();
    void OnTrackPlayNext();
    void OnGuideTipClick();

    const PractiseStep* m_step = nullptr;
    uint32_t readyStepID = 0;
    bool stepFinished = false;
    bool stepFailed = false;
    float stepRunningTime = 0;
    int m_failedGoals = 0;  // how often a step that requires a goal has failed
    int32_t m_lastSound = 0;
    int32_t m_nextObjective = 0;  // id of the next objective; it starts when the previous one is ticked off
    bool m_isTickingOff = false;

    Ref<SceneObject> m_markers;
    Ref<UIPlayPlot> plot;
    Ref<GuideTip> guideTip;
    MatchPause m_pause;
    Ref<Button> m_earlyPress;  // a button that the player holds already, but that isn't enabled yet
    ObjectivePane m_objectives;
    std::vector<Ref<SceneObject>> effects;  // effects of the running step
};

}  // namespace hc
