/*
 * Runs the end of a match as a coroutine, which Enter() starts and Exit() or the destructor stops.
 * DelayOver() waits for the engine's state, has the result sent and shows the ending. Then
 * TryEnd() waits for the camera, the guide or the server, and leaves the match. Meanwhile Update()
 * drives the timer that limits the wait for the server; TryEnd() starts it, and OnTimeOut()
 * handles its end. The teams and `isWin` are set in Enter(), before the coroutine needs them.
 */
#include "client/hud/states/MatchStateViewOver.h"

#include <utility>

#include "base/Debug.h"
#include "client/common/CosmeticRandom.h"
#include "client/common/Scheduler.h"
#include "client/hud/HudParts.h"
#include "client/net/NetworkProfiler.h"
#include "client/platform/voice/HollinVoice.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/TurnController.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/cameras/MatchResultCameraControl.h"
#include "client/views/cameras/ShowMarkers.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/states/StoppageStates.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/Debugger.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

constexpr const char* kGameOver = "Prefab/GUI/UIGameOver";
constexpr float kResponseTimeoutSeconds = 10;

void PlayVerdict(bool isWin) {
    // Comes before the check for a draw, because the voice room must be left after a draw too.
    // Only the sound is skipped then.
    HollinVoiceManager::QuitRoom();
    if (MatchView::Current()->isLevel()) return;
    MatchSoundPlayer::Instance().PlaySound(isWin ? MatchSoundEvent::MatchWin : MatchSoundEvent::MatchLose);
}

bool IsReplay() {
    return TurnController::Instance().playMode() == TurnPlayMode::Replay;
}

}  // namespace

MatchStateViewOver::MatchStateViewOver()
    : MatchStateView(MatchStateType::eOver), _timerTimeOut(kResponseTimeoutSeconds, [this] { OnTimeOut(); }) {
    // The timer must not run during the delay and the poses. TryEnd() clears `stop` when the wait
    // for the response begins.
    _timerTimeOut.stop = true;
}

MatchStateViewOver::~MatchStateViewOver() {
    // The coroutine uses members of this view, so it must not continue after the view is gone.
    m_ending.Stop();
}

// Does nothing on a second call. There is one if the match ends while the client catches up with missed simulation
// turns: the match's view is disabled then, and enters the current phase again when it is enabled.
void MatchStateViewOver::Enter() {
    if (std::exchange(m_hasBegun, true)) return;
    TakeCrownOff();
    m_winTeam = _matchView->GetWinTeam();
    m_loseTeam = _matchView->GetLoseTeam();
    const Player* const me = _matchView->mainRole();
    // False if there is no main role. A draw isn't excluded here, so PlayVerdict() and the end of
    // TryEnd() check isLevel() themselves.
    isWin = me && me->m_team == m_winTeam;
    for (const Player* player : *match().playerMgr) {
        PlayerView* const view = _matchView->GetPlayerView(player->index);
        // Only contenders stay visible for the ending.
        if (view && !match().IsContender(*player)) view->Hide();
    }
    // If `m_canMoveNext` were still set from an earlier ending, TryEnd() would return to the hall
    // without waiting for the guide.
    m_done = m_canMoveNext = false;
    m_ending = Scheduler::Instance().StartRoutine(DelayOver());
}

// Updates the timer that limits the wait for the platform server's response. While that server is disconnected, the
// timer is reset. While the connection is only silent, the timer pauses: if it restarted after each silence, an
// unstable connection could keep the player here for ever.
void MatchStateViewOver::Update(float deltaTime) {
    if (!MatchMsgCenter::isPlatformHere()) _timerTimeOut.Reset();
    // Measures the limit with the world's real time, not with `deltaTime`.
    if (!NetworkProfiler::Instance().isPlatSilent()) _timerTimeOut.Update(World::Instance().time().realSeconds());
}

void MatchStateViewOver::Exit() {
    // Allows the next Enter() to begin a new ending. Until then, the flag blocks repeated calls.
    m_hasBegun = false;
    m_ending.Stop();
    _timerTimeOut.stop = true;
    // The banner doesn't exist yet if the phase is left before ShowEnding().
    ViewBase::ReturnToPool(m_GameOverTip, kGameOver);
}

Routine MatchStateViewOver::DelayOver() {
    auto& over = engineState<MatchStateOver>();
    const MatchMsgCenter& session = MatchMsgCenter::Instance();
    Debug::LogWarningFormat("_state.endingPlaying : {0}  MatchMsgCenter.serverResponsed : {1}", over.endingPlaying,
                            session.serverResponsed());
    LoadResultPreResource();
    co_await WaitSeconds(static_cast<float>(MatchStateOver::DELAY_TIME));
    // There are no more simulation turns after the server has ended the match, or at the end of a replay's recording.
    const auto hasTurns = [&] {
        // Evaluated again on each pass of the loop below, since both conditions can change during
        // the wait. Without this check, the loop would never end if the turns stopped before
        // `endingPlaying` was set.
        return !session.serverResponsed() && !(IsReplay() && TurnController::Instance().isRunningLow());
    };
    while (!over.endingPlaying && hasTurns()) co_await NextFrame();
    // If the loop ended because the turns ran out, `endingPlaying` is still false. Then the
    // state's Over() is called from here, and this view sends no result.
    over.endingPlaying ? TrySendMatchResult() : over.Over();
    TraceStatistics();
    Debug::Log("MatchStateViewOver.DelayOver");
    ShowEnding();
    co_await TryEnd();
}

void MatchStateViewOver::LoadResultPreResource() const {
    if (match().leagueType() != core::LeagueType::LT_QUALIFYING) return;
    // The returned clips and prefabs are ignored: the calls only load them ahead of the result
    // screen. Other league types leave above.
    for (const std::string_view clip : {"UI/moveStar", "UI/getStar", "UI/lostStar", "UI/getDan", "UI/lostDan"}) {
        AudioManager::Instance().GetClip(clip, ResourceTag::etSoundEffect);
    }
    for (const std::string_view path : {"Prefab/Effect/UiUse/ui_xingxing", "Prefab/GUI/UIQualifyingNewerResultPanel"}) {
        ResourceLoadManager::Instance().LoadPrefab(path, true, ResourceTag::etUIAtlas);
    }
}

bool MatchStateViewOver::isGuidedMatch() const {
    return match().matchType() == core::MatchType::MT_GAMEGUIDE1ON1;
}

void MatchStateViewOver::TrySendMatchResult() const {
    Debug::Log("MatchStateOver.TrySendMatchResult");
    // A practice has no result to send, except the guided one-on-one. So `LT_PRACTISE` with
    // `MT_GAMEGUIDE1ON1` sends one, and `LT_PRACTISE` with another match type doesn't.
    const bool hasResult = match().leagueType() != core::LeagueType::LT_PRACTISE || isGuidedMatch();
    if (hasResult && !match().destroyed) MatchMsgCenter::Instance().SendMatchResult();
}

void MatchStateViewOver::TraceStatistics() const {
    const Player* const me = _matchView->mainRole();
    if (!me) return;
    const PlayerStatistics& mine = *me->mStatistics;
    // The arguments must keep the order of the placeholders. The number shown as assists is
    // `secondary_attack`.
    Debugger::Instance().AppendMessage(
        "Rebounds: {0}\nBlocks: {1}\nSteals: {2}\nAssists: {3}\nSkills: {4}\nNear goals: {5}\nMiddle goals: {6}\nFar "
        "goals: {7}\n",
        mine.data.success_rebound_times, mine.data.success_block_times, mine.data.success_steal_times,
        mine.data.secondary_attack, mine.skill, mine.near_goal(), mine.mid_goal(), mine.far_goal());
}

void MatchStateViewOver::ShowEnding() {
    m_GameOverTip = ShowFromPool(kGameOver);
    // Without the banner, the poses and the camera still follow.
    if (m_GameOverTip) {
        UIManager::Current()->BringPanelForward(m_GameOverTip.get());
        PlayClip(*m_GameOverTip, "UIGameOver");
    }
    const SceneView* const court = _matchView->sceneView();
    // The endings have positions for one or three players per team. So teams of two end a match without poses.
    if (!court || court->m_endings.empty() || match().m_homeTeam->GetMemberCount() == 2) return;
    // The number is used as an index, so the upper bound must be exclusive: three endings give 0,
    // 1 or 2.
    const int32_t drawn = CosmeticRandom::Instance().Range(0, static_cast<int32_t>(court->m_endings.size()));
    const SceneEnding& ending = court->m_endings[static_cast<size_t>(drawn)];
    // TryEnd() waits for this camera only if it exists, so the return above also skips that wait.
    m_matchResultCamCtrl = std::make_unique<MatchResultCameraControl>(*_matchView, ending, isWin);
    TeamEnding(m_winTeam, true, ending);
    TeamEnding(m_loseTeam, false, ending);
}

void MatchStateViewOver::TeamEnding(const Team* team, bool isWinner, const SceneEnding& ending) const {
    if (!team) return;
    const auto& poses = isWinner ? ending.winPoses : ending.losePoses;
    size_t next = 0;
    for (const Player* member : *team) {
        PlayerView* const view = _matchView->GetPlayerView(member->index);
        // A member without a view or a transform uses up no pose. If the first of three members
        // has no view, the second gets `poses[0]` and the third `poses[1]`.
        if (!view || !view->transform()) continue;
        view->HideIndicator();
        // Members beyond the last pose stay where they are, but their indicators are already
        // hidden.
        if (next == poses.size() || !poses[next]) continue;
        const UResultPose& pose = *poses[next++];
        view->transform()->set_position(pose.transform().position());
        view->transform()->set_forward(pose.transform().forward());
        view->PlayPose(pose);
    }
}

Routine MatchStateViewOver::TryEnd() {
    MatchMsgCenter& session = MatchMsgCenter::Instance();
    if (m_matchResultCamCtrl) {
        while (!m_matchResultCamCtrl->m_finished()) co_await NextFrame();
        if (_matchView->m_cam && _matchView->m_cam->m_Zoom) _matchView->m_cam->m_Zoom->ReleaseZoom();
    }
    // The time limit begins only here, so the seconds spent on poses and camera don't count
    // against the server.
    _timerTimeOut.Reset();
    // A replay needs no response, and one that is already here needs no limit. In both cases the
    // timer stays stopped.
    _timerTimeOut.stop = IsReplay() || session.serverResponsed();
    m_done = true;

    // Both branches below may destroy this view, so nothing may use it after them.
    const bool isPractice = match().leagueType() == core::LeagueType::LT_PRACTISE && (!isGuidedMatch() || enableGuide);
    // A guided match counts as a practice only while `enableGuide` is set. Otherwise it takes the
    // second branch and gets a result screen like other matches. A replay skips the wait for the
    // guide.
    if (IsReplay() || isPractice) {
        while (!IsReplay() && isGuidedMatch() && !m_canMoveNext) co_await NextFrame();
        while (session.isAnswerExpected()) co_await NextFrame();
        // Reads `isWin` and the current match's view, so it must come before the call that leaves
        // the match.
        PlayVerdict(isWin);
        session.BackToHallByMatch(&match());
    } else {
        while (!session.exitGameResp()) co_await NextFrame();
        PlayVerdict(isWin);
        // A draw is passed on as not won, even if `isWin` is true.
        session.ShowGameResult(isWin && !_matchView->isLevel());
    }
}

void MatchStateViewOver::OnTimeOut() {
    MatchMsgCenter& session = MatchMsgCenter::Instance();
    // Stopped before anything else, so that one wait leads to at most one offer.
    _timerTimeOut.stop = true;
    // TryEnd() checks for the response only once when it sets the timer, and a later response
    // doesn't stop it. So the timer can run out although the response has arrived.
    if (session.serverResponsed()) return;
    Debug::LogError("MatchStateViewOver.OnTimeOut");
    session.OfferLogin();
}

}  // namespace hc
