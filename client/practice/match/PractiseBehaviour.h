// Controls one practice match; each lesson is a subclass. The match gets its rules from this class, and calls
// GameUpdate() after every simulation turn (a fixed time step). The match's view shows the lesson's tips.
//
// A practice begins with the tutorial part, which explains it. Then it counts objectives, each completed or failed. Two
// seconds after the last one, the result is sent to the platform server. A practice that the account has completed
// before counts nothing, and goes on until the player leaves.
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
    static constexpr int32_t EXERCISE_OBJ_INDEX = -1;  // value of `_curr_obj_index` during the tutorial part

    // ---- set by the match, in this order
    GameMatch_Practise* match = nullptr;
    void set_matchView(MatchView_Practise& view);
    void set_practise(const PractiseData& row);

    // True from the lesson's first frame until the match has ended.
    bool isRunning() const;
    bool in_tutorial() const { return _curr_obj_index == EXERCISE_OBJ_INDEX && !_free_mode; }
    bool isCompletedAlready() const { return _is_practise_completed; }
    bool isFinishing() const { return inStepFinish; }
    const PractiseData& practise() const { return *_practise; }
    uint32_t num_complete() const { return _num_complete; }
    const std::vector<ObjectiveState>& states() const { return _states; }

    // Whether this practice can be a step of a guide in the hall (the main menu). The step then ends with `onOver`.
    virtual bool isGuide() const { return false; }
    Event<> onOver;

    // ---- the practice's rules, which the match asks for
    virtual void GameUpdate(IM::Number deltaTime) {}
    // The side for which the players in the column "npc" of Practice.txt play.
    virtual TeamSide GetNPCSide() const { return TeamSide::eAway; }
    virtual AIStateType GetInitialAIState() const { return AIStateType::eInit; }
    // Places the players. Returns false to leave that to the match.
    virtual bool ResetPlayerPos() { return false; }
    virtual IM::PrecNumber AdjustShootRate(Player& shooter, IM::PrecNumber rate) const { return rate; }
    virtual IM::Number AdjustBlockRate(Player& shooter, Player& blocker, IM::Number rate) const { return rate; }
    virtual IM::Number AdjustCrossRate(Player* crosser, Player* defender, IM::Number rate) const { return rate; }
    virtual IM::Vector3 AdjustBlockPresetPosition(Player& blocker) const { return IM::Vector3::zero; }
    // Returns the flight of a shot, or nullptr to leave the choice to the match.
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
    // Called when `match` and the view are set. practise() can't be used yet.
    virtual void OnMatchSetted() {}
    virtual void OnFirstStart() {}
    // Called at the beginning, and again when the player repeats the tutorial part.
    virtual void OnStart();
    virtual void ViewUpdate(float seconds);
    virtual void OnStepComplete() {}

    MatchView_Practise& matchView() const;
    Player& mainRole() const;
    UBasketball& ball() const;

    // Ends the tutorial part if it is still running, otherwise the current objective.
    void FinishObjective(bool succeed);
    bool isTutorialPartOver() const { return _curr_obj_index != EXERCISE_OBJ_INDEX; }
    Routine Step_Complete();
    void ReturnToList() const;

    // ---- helpers for the lessons
    // Returns a tip from the practice's table row, in the player's language.
    std::string Tip(size_t index) const;
    // Shows a tip from the practice's table row. With `hasArrow`, the tip waits for a tap.
    void ShowTip(size_t index, bool hasArrow) const;
    // Calls `onGoal` once for each goal. (The basket reports a goal twice if the ball bounces in.)
    void ListenToGoals(std::function<void(const UBasketball&)> onGoal);
    void EnableInput(bool isEnabled) const;

    LessonProps props;
    std::vector<Subscription> m_subscriptions;
    bool _free_mode = false;  // skips the tutorial part, because the player knows it

private:
    void CountObjective(bool succeed);
    void EndTutorialPart();
    void ReplayTutorial();

    Ref<MatchView_Practise> _matchView;
    const PractiseData* _practise = nullptr;
    bool _first = true;
    bool m_isGoalReported = false;  // the current goal has been reported; reset when a player gets the ball
    bool inStepFinish = false;
    bool _is_practise_completed = false;
    std::vector<ObjectiveState> _states;
    int32_t _curr_obj_index = EXERCISE_OBJ_INDEX;
    uint32_t _num_complete = 0;

    // Set while the player repeats the tutorial part. The other two members keep his previous progress.
    bool _temp_tutorial = false;
    bool _temp_free_mode = false;
    int32_t _temp_curr_obj_index = 0;
};

}  // namespace hc
