/*
 * Takes a practice from its first frame to its result. OnStarted() runs OnFirstStart() once and
 * then OnStart(), which begins either with the tutorial part, at index -1, or in free mode, at
 * index 0. Lessons report through FinishObjective(): during the tutorial part, a call ends that
 * part, later calls fill _states one by one, and the last one starts Step_Complete(). When the
 * player repeats the tutorial part, the _temp members hold his position until EndTutorialPart()
 * restores it. The match, the view and the table row must be set before OnStarted() runs.
 */
#include "client/practice/match/PractiseBehaviour.h"

#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/halltables/PractiseConfig.h"
#include "client/hud/input/InputReader.h"
#include "client/platform/LoginIDManager.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/MatchView_Practise.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/CatchAndLog.h"
#include "client/views/ViewSpace.h"
#include "schema/msg/Enums.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/EventListener.h"

namespace hc {

namespace {

constexpr double kSecondsBeforeResult = 2;

}  // namespace

void PractiseBehaviour::set_matchView(MatchView_Practise& view) {
    _matchView = view;
    OnMatchSetted();
}

void PractiseBehaviour::set_practise(const PractiseData& row) {
    _practise = &row;
    _states.assign(row.num_total, ObjectiveState::Undone);
    _is_practise_completed = MainPlayer::Instance().IsPractiseCompleted(row.ID);
    const bool isKnown = LoginIDManager::GetFirstPractice(row.ID) == 1;
    // An activity that was completed before, but isn't marked as known, still begins with the
    // tutorial part. It counts no objectives afterwards, because _is_practise_completed is set all
    // the same.
    _free_mode = isKnown || (row.is_activity != 1 && _is_practise_completed);
}

bool PractiseBehaviour::isRunning() const {
    return !_first && match->running;
}

MatchView_Practise& PractiseBehaviour::matchView() const {
    return *_matchView;
}

Player& PractiseBehaviour::mainRole() const {
    if (Player* const pupil = matchView().mainRole()) return *pupil;
    throw MissingError("The practice match has no player.");
}

UBasketball& PractiseBehaviour::ball() const {
    if (UBasketball* const ball = match->mCurScene->mBall()) return *ball;
    throw MissingError("The practice match has no ball.");
}

// ---- life cycle

void PractiseBehaviour::OnStarted() {
    if (!match || !match->running) return;  // a script may add this component to any object
    OnFirstStart();
    // isRunning() is false during OnFirstStart() and can be true from OnStart() on. If the check
    // above returns early, _first stays true, and OnUpdate() never calls ViewUpdate().
    _first = false;
    OnStart();
}

void PractiseBehaviour::OnUpdate(const StageTime& time) {
    if (isRunning()) {
        ViewUpdate(time.seconds());
    } else {
        StopAllRoutines();
    }
}

void PractiseBehaviour::OnDestroyed() {
    // The handlers capture `this`, so they must not outlive the component.
    m_subscriptions.clear();
    props.DestroyAll();
}

void PractiseBehaviour::ViewUpdate(float seconds) {
    props.UpdateUIEffects(ToStage(mainRole().position()));
}

void PractiseBehaviour::OnStart() {
    StopAllRoutines();
    MatchView_Practise& view = matchView();
    if (_free_mode) {
        _curr_obj_index = 0;
        _num_complete = 0;
        view.HideGuideTip();
        view.SetSignal(_states);
        _is_practise_completed ? view.HideSignal() : view.ShowSignal();
        return;
    }
    // A repeat saves only the index; _states and _num_complete stay as they are. Any other start
    // resets them.
    if (_temp_tutorial) {
        _temp_curr_obj_index = _curr_obj_index;
    } else {
        _num_complete = 0;
        _states.assign(_practise->num_total, ObjectiveState::Undone);
        view.SetSignal(_states);
    }
    _curr_obj_index = EXERCISE_OBJ_INDEX;
    view.ShowTutorialButton(false);
    view.HideSignal();
}

void PractiseBehaviour::SetTutorialClick() {
    SceneObject* const button = matchView().ui_tutorial();
    if (button)
        m_subscriptions.push_back(EventListener::Get(*button).onClick.Set([this](SceneObject&) { ReplayTutorial(); }));
}

void PractiseBehaviour::ReplayTutorial() {
    // OnStart() stops all routines. During Step_Complete() that would cancel the sending of the
    // result.
    if (inStepFinish) return;
    // Both flags must be set before OnStart(): with _free_mode it would skip the tutorial part,
    // and without _temp_tutorial it would erase the progress.
    _temp_free_mode = std::exchange(_free_mode, false);
    _temp_tutorial = true;
    OnStart();
}

// ---- objectives

void PractiseBehaviour::FinishObjective(bool succeed) {
    // Signed, because the index is -1 during the tutorial part. Compared as an unsigned number, -1
    // would be larger than any total, and the next line would return.
    const auto total = static_cast<int32_t>(_states.size());
    // Once all objectives are counted, further calls do nothing, so Step_Complete() starts only
    // once. With three objectives, the first call moves the index from -1 to 0, and the next three
    // move it to 3.
    if (_curr_obj_index >= total) return;
    if (!isTutorialPartOver()) {
        EndTutorialPart();
    } else if (!_is_practise_completed) {
        CountObjective(succeed);
    }
    if (_curr_obj_index < total) return;
    InputReader::Instance().set_enabled(false);
    StartRoutine(Step_Complete());
}

void PractiseBehaviour::CountObjective(bool succeed) {
    if (succeed) ++_num_complete;
    matchView().ShowIconTip(succeed);
    _states[static_cast<size_t>(_curr_obj_index++)] = succeed ? ObjectiveState::Completed : ObjectiveState::Failed;
    matchView().SetSignal(_states);
}

void PractiseBehaviour::EndTutorialPart() {
    matchView().ShowTutorialButton(true);
    if (!_is_practise_completed) matchView().ShowSignal();
    _curr_obj_index = 0;
    if (!std::exchange(_temp_tutorial, false)) return;
    // A repeat begun at index 2 continues at 2. If the saved index was -1, the maximum makes it 0,
    // so that the tutorial part doesn't count as still running.
    _curr_obj_index = std::max(_temp_curr_obj_index, 0);
    _free_mode = _temp_free_mode;
}

Routine PractiseBehaviour::Step_Complete() {
    inStepFinish = true;
    // From now on, this practice begins without the tutorial part.
    LoginIDManager::SetFirstPractice(_practise->ID);
    OnStepComplete();
    // Hides the back button, because a player who left now would lose his reward. The button comes back later, in case
    // the platform server doesn't respond.
    const bool hasWayOut = matchView().HideBackButton();
    co_await WaitSeconds(kSecondsBeforeResult);
    // Don't add a wait after this call. Once the match no longer runs, OnUpdate() stops all
    // routines, and the remaining steps would be lost.
    match->GameOver();
    MatchMsgCenter::Instance().SendMatchResult();
    if (hasWayOut) matchView().ShowBackButton();
}

void PractiseBehaviour::ReturnToList() const {
    CatchAndLog([] { CallScript("jumpToUI", msg::LeagueType::LT_PRACTISE); });
}

// ---- helpers for the lessons

std::string PractiseBehaviour::Tip(size_t index) const {
    if (index >= _practise->tips.size())
        throw MissingError(Format("The practice {0} has no tip {1}.", _practise->ID, index));
    return CommonFunction::GetConstString(_practise->tips[index]);
}

void PractiseBehaviour::ShowTip(size_t index, bool hasArrow) const {
    MatchView_Practise& view = matchView();
    // Must come before set_tip(). If a tip is still open, this makes the new text wait, so that it
    // doesn't appear on the tip that is closing.
    view.ShowGuideTip();
    view.set_tip(Tip(index));
    hasArrow ? view.ShowTipArrow() : view.HideTipArrow();
}

void PractiseBehaviour::ListenToGoals(std::function<void(const UBasketball&)> onGoal) {
    m_subscriptions.push_back(match->mCurScene->mBasket->onGoal.Add([this, onGoal](UBasket*, UBasketball* shot) {
        // The first report finds the flag false and calls `onGoal`; a repeated one finds it true
        // and is dropped. All listeners of a lesson share this flag, so register a single
        // function.
        if (!std::exchange(m_isGoalReported, true)) onGoal(*shot);
    }));
    for (auto* taken : {&ball().onGrab, &ball().onCatch}) {
        m_subscriptions.push_back(taken->Add([this](UBasketball*) { m_isGoalReported = false; }));
    }
}

void PractiseBehaviour::EnableInput(bool isEnabled) const {
    // This affects only the player who is the main role now, unlike the InputReader, which
    // FinishObjective() disables.
    mainRole().m_inputDispatcher->set_m_enable(isEnabled);
}

}  // namespace hc
