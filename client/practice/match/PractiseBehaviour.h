// The script of one practice. Its match asks it for the rules and hands it every turn; its view shows what it says.
// A practice first explains itself (the tutorial part), and then counts its objectives, each completed or failed; two
// seconds after the last the result goes to the platform. One that the account has completed before counts nothing, and
// goes on until the player leaves.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Routine.h"
#include "client/practice/match/LessonProps.h"
#include "matchcore/fixmath/PrecNumber.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/AIStateType.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/MatchTypes.h"
#include "stage/objects/Component.h"

namespace hc {

class GameMatch_Practise;
class MatchView_Practise;
class Player;
class ShootSolution;
class UBasketball;
class UController;
struct PractiseData;

enum class ObjectiveState : int32_t { Undone, Completed, Failed };
HC_ENUM_NAMES(ObjectiveState, Undone, Completed, Failed)

class PractiseBehaviour : public Component {
public:
    static constexpr int32_t EXERCISE_OBJ_INDEX = -1;  // the tutorial part

    // ---- what its match hands over, in this order
    GameMatch_Practise* match = nullptr;
    void set_matchView(MatchView_Practise& view);
    void set_practise(const PractiseData& row);

    // From its first frame until its match is ended.
    bool isRunning() const;
    bool in_tutorial() const { return _curr_obj_index == EXERCISE_OBJ_INDEX && !_free_mode; }
    bool isCompletedAlready() const { return _is_practise_completed; }
    bool isFinishing() const { return inStepFinish; }
    const PractiseData& practise() const { return *_practise; }
    uint32_t num_complete() const { return _num_complete; }
    const std::vector<ObjectiveState>& states() const { return _states; }

    // Whether a guide of the hall may wait for its `onOver`.
    virtual bool isGuide() const { return false; }
    Event<> onOver;

    // ---- the rules, for the match
    virtual void GameUpdate(IM::Number deltaTime) {}
    virtual TeamSide GetNPCSide() const { return TeamSide::eAway; }
    virtual AIStateType GetInitialAIState() const { return AIStateType::eInit; }
    // False leaves it to the match.
    virtual bool ResetPlayerPos() { return false; }
    virtual IM::PrecNumber AdjustShootRate(Player& shooter, IM::PrecNumber rate) const { return rate; }
    virtual IM::Number AdjustBlockRate(Player& shooter, Player& blocker, IM::Number rate) const { return rate; }
    virtual IM::Number AdjustCrossRate(Player* crosser, Player* defender, IM::Number rate) const { return rate; }
    virtual IM::Vector3 AdjustBlockPresetPosition(Player& blocker) const { return IM::Vector3::zero; }
    // None leaves it to the match.
    virtual const ShootSolution* GetShootSolution(Player& shooter) const { return nullptr; }
    virtual bool IsCommandValid(Command command) const { return true; }
    virtual bool EnableSwitchMainRole() const { return false; }
    virtual bool EnableSwitchRole() const { return false; }
    virtual bool EnableGoalState() const { return false; }

    // ---- for the view
    virtual bool EnableMatchUI() const { return false; }
    virtual bool EnablePractiseUI() const { return true; }
    virtual void OnCreateUIMatch() {}
    virtual void OnCreateUIController(UController& controller) {}
    void SetTutorialClick();

    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnDestroyed() override;

protected:
    // Before it knows its row.
    virtual void OnMatchSetted() {}
    virtual void OnFirstStart() {}
    // Also when the player asks for the tutorial part again.
    virtual void OnStart();
    virtual void ViewUpdate(float seconds);
    virtual void OnStepComplete() {}

    MatchView_Practise& matchView() const;
    Player& mainRole() const;
    UBasketball& ball() const;

    // Ends the tutorial part, or the current objective.
    void FinishObjective(bool succeed);
    bool isCounting() const { return _curr_obj_index != EXERCISE_OBJ_INDEX; }
    Routine Step_Complete();
    void ReturnToList() const;

    // ---- for the lessons' own use
    // In the player's language.
    std::string Tip(size_t index) const;
    // With the arrow it waits for a tap.
    void ShowTip(size_t index, bool hasArrow) const;
    // Once for each goal: the basket tells twice of a ball that bounces in.
    void ListenToGoals(std::function<void(const UBasketball&)> onGoal);
    void EnableInput(bool isEnabled) const;

    LessonProps props;
    std::vector<Subscription> m_subscriptions;
    bool _free_mode = false;  // no tutorial part: he knows it

private:
    void CountObjective(bool succeed);
    void EndTutorialPart();
    void ReplayTutorial();

    Ref<MatchView_Practise> _matchView;
    const PractiseData* _practise = nullptr;
    bool _first = true;
    bool m_isGoalTold = false;  // until somebody has the ball again
    bool inStepFinish = false;
    bool _is_practise_completed = false;
    std::vector<ObjectiveState> _states;
    int32_t _curr_obj_index = EXERCISE_OBJ_INDEX;
    uint32_t _num_complete = 0;

    // While the tutorial part is played again: where he was.
    bool _temp_tutorial = false;
    bool _temp_free_mode = false;
    int32_t _temp_curr_obj_index = 0;
};

}  // namespace hc
