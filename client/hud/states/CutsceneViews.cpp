/*
 * Loads a cutscene, advances its track in each frame, listens for taps after a delay and cleans up
 * on exit. CutsceneView holds the cutscene object, its track player and the pending registration;
 * the subclasses decide when to load, and the celebration also hides the ball and the players'
 * info meanwhile. Enter() starts the work, Update() drives the track player if there is one, and
 * Exit() has to follow, since it destroys the cutscene and has the listener removed.
 */
#include "client/hud/states/CutsceneViews.h"

#include "base/Debug.h"
#include "client/common/GlobalConst.h"
#include "client/hud/HudParts.h"
#include "client/hud/input/InputReader.h"
#include "client/views/MatchView.h"
#include "client/views/cameras/ShowMarkers.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/states/StoppageStates.h"
#include "matchcore/players/Player.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/Camera.h"

namespace hc {

// --- common to both cutscenes

// Destroys the previous cutscene first. One exists if the match's view was disabled during a part of this phase: the
// view then enters the phase a second time, and the cutscene starts again.
TrackPlayer2& CutsceneView::LoadCutscene(const std::string& id) {
    if (m_cutscene) m_cutscene->Destroy();
    m_cutscene = MakeForMatch("Prefab/Camera/" + id, nullptr);
    if (!m_cutscene) Debug::LogError("can not find opening prefab.");
    m_trackPlayer.emplace(*_matchView).LoadTrack(m_cutscene.get());
    return *m_trackPlayer;
}

void CutsceneView::Update(float deltaTime) {
    if (m_trackPlayer) m_trackPlayer->Update(deltaTime);
}

void CutsceneView::Exit() {
    if (SceneObject* const show = std::exchange(m_cutscene, nullptr).get()) {
        const UTrack* const track = show->GetComponentBelow<UTrack>();
        // The screenshot uses a camera that the cutscene's track refers to, so it has to be taken
        // before Destroy().
        if (track && _matchView->enabled() && _matchView->EnableScreenShotAnim()) {
            _matchView->ShowScreenShotAmination(track->ScreenShotCam.get());
        }
        show->Destroy();
    }
    m_trackPlayer.reset();
    // Without this, leaving within the first second would let the waiting routine add the listener
    // after it has been removed.
    m_registering.Stop();
    // A tap can still arrive until the next frame; OnClick() ignores it if the match is in another
    // phase by then. This view has to live that long, since the routine uses it.
    _matchView->StartCoroutine(UnregisterListenerNextFrame());
}

void CutsceneView::ListenForTapSoon() {
    m_registering = _matchView->StartCoroutineWithReturn(RegisterListenerLater(1));
}

Routine CutsceneView::RegisterListenerLater(float seconds) {
    co_await WaitSeconds(seconds);
    InputManager::Instance().AddListener(this);
}

Routine CutsceneView::UnregisterListenerNextFrame() {
    co_await NextFrame();
    InputManager::Instance().RemoveListener(this);
}

void CutsceneView::OnClick(int touchId, Vector2 position, bool& pass) {
    using enum core::LeagueType;
    if (match().destroyed) return Debug::LogError("Match Is Destroyed Before It's started!");
    const core::LeagueType league = match().leagueType();
    const bool isWatchedTogether =
        league == LT_ENTERTAINMENT || league == LT_QUALIFYING || league == LT_REGULAR || league == LT_ROOM;
    // In the four league types above, a tap has no effect. In the others it counts only while the
    // engine is still in this view's phase, so a late tap does not carry over into the next one.
    if (!isWatchedTogether && match().curState() == state()) InputReader::Instance().screenTouched = true;
}

// --- the opening

void MatchStateViewOpening::Enter() {
    if (!_matchView->enabled()) return;
    const std::vector<core::OpeningShow>& shows = match().sceneInfo->openingShows;
    // An index of -1 becomes a huge size_t and fails the range check, so the phase runs without a
    // cutscene. Taps are listened for in either case.
    const auto index = static_cast<size_t>(match().openingShowIndex);
    if (index < shows.size() && !shows[index].id.empty()) LoadCutscene(shows[index].id).Play();
    ListenForTapSoon();
}

// --- the scorer's celebration

void MatchStateViewGoalSpecial::Enter() {
    LogScorer();
    if (_matchView->m_cam) _matchView->m_cam->set_star(engineState<MatchStateGoalSpecial>().m_goalOwner);
    // On a second entry, the routine of the first may still be waiting; both together would load
    // the cutscene twice.
    showRoutine.Stop();
    if (_matchView->enabled()) showRoutine = _matchView->StartCoroutineWithReturn(LaterPlay());
}

Routine MatchStateViewGoalSpecial::LaterPlay() {
    const auto& goal = engineState<MatchStateGoalSpecial>();
    while (!goal.waitUntil) co_await NextFrame();
    // Checked only after waitUntil is set. Without a scorer or an animation, the routine ends
    // before it hides anything or listens for taps.
    if (!goal.m_goalOwner || !goal.animationData) co_return;
    SetPlayerInfoActive(false);
    ShowBall(false);
    LoadCutscene(goal.animationData->id)
        .PlayGoalShow(_matchView->GetPlayerView(goal.m_goalOwner->index), goal.animationData->type, goal.m_teamMates,
                      goal.m_defenderTeamMates);
    ListenForTapSoon();
}

void MatchStateViewGoalSpecial::Exit() {
    // Comes first, so that LaterPlay() cannot hide the ball and the players' info after they have
    // been shown again.
    showRoutine.Stop();
    CutsceneView::Exit();  // takes a screenshot of the cutscene, so the other players must still be hidden
    _matchView->ShowPlayers(true);
    ShowBall(true);
    SetPlayerInfoActive(true);
}

// The two directions differ: false hides the indicator of each player that has a view, while true
// brings back only that of mainRole().
void MatchStateViewGoalSpecial::SetPlayerInfoActive(bool isActive) const {
    for (const Player* player : *match().playerMgr) {
        PlayerView* const view = _matchView->GetPlayerView(player->index);
        if (!view) continue;
        if (PlayerInfoVisualizer* const info = view->infoVisualizer()) info->SetActive(isActive);
        if (!isActive) {
            view->HideIndicator();
        } else if (player == _matchView->mainRole()) {
            view->ShowIndicator(GlobalConst::YELLOW, true);
        }
    }
}

void MatchStateViewGoalSpecial::ShowBall(bool show) const {
    const UBasketball* const ball = match().mCurScene->mBall();
    const SceneView* const court = _matchView->sceneView();
    // The condition covers both ball and court. If either is missing, or the ball has no view,
    // nothing happens.
    if (BallView* const view = ball && court ? court->GetBallView(ball->m_id) : nullptr) view->SetVisible(show);
}

}  // namespace hc
