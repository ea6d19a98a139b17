/*
 * Shows the scorer's poses after a goal, and the opening of overtime. In the goal view, Enter()
 * picks the scorer, and Update() moves through the poses by the count in `m_posesBegun`. In the
 * overtime view, Enter() starts the message and the camera flight, and the first Update() without
 * a running flight replaces the message with the rule. Each Exit() also has to clean up a sequence
 * that was cut short.
 */
#include "client/hud/states/StoppageViews.h"

#include "base/Debug.h"
#include "client/common/Hierarchy.h"
#include "client/hud/HudParts.h"
#include "client/hud/states/StartViews.h"
#include "client/resources/ResourceTag.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "client/ui/UIManager.h"
#include "client/views/MatchView.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "client/views/players/AnimationView.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/states/StoppageStates.h"
#include "matchcore/players/Player.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Widget.h"

namespace hc {

namespace {

constexpr const char* kOvertimePanel = "Prefab/GUI/UIOvertime";
constexpr const char* kOvertimeCamera = "Prefab/Camera/OverTime";

UCamZoomMgr* ZoomOf(const MatchView& view) {
    // Null without a match camera, so callers must check the result.
    return view.m_cam ? view.m_cam->m_Zoom.get() : nullptr;
}

}  // namespace

// --- a goal

void MatchStateViewGoal::Enter() {
    LogScorer();
    const Player* const scorer = engineState<MatchStateGoal>().m_goalOwner;
    PlayerView* const view = scorer && !scorer->m_goalPos.empty() ? _matchView->GetPlayerView(scorer->index) : nullptr;
    // Kept only if the scorer has at least one pose, a view and an animation view. The methods
    // below rely on this when they use the first pose and animView() without a check.
    m_goalOwnerViewer = view && view->animView() ? view : nullptr;
    // Done even if the scorer has no poses, and with null if there is no scorer.
    if (_matchView->m_cam) _matchView->m_cam->set_star(scorer);
}

void MatchStateViewGoal::Update(float deltaTime) {
    // Does nothing if the scorer's 3D model no longer exists. The model is destroyed together with its scene.
    if (!m_goalOwnerViewer || !m_goalOwnerViewer->sceneObject() || !engineState<MatchStateGoal>().readyForPlay) return;
    if (m_posesBegun == 0) PlayFirstPose();
    // Not an `else`: PlayFirstPose() sets the count to 1, so this check already runs in the same
    // frame. After the second pose the count is 2, and neither check applies.
    if (m_posesBegun == 1) PlaySecondPoseWhenDue();
}

void MatchStateViewGoal::PlayFirstPose() {
    m_posesBegun = 1;
    const PlayerView& scorer = *m_goalOwnerViewer;
    const std::string& pose = scorer.player()->m_goalPos[0];
    Debug::LogWarningFormat("进球秀第一个动作是：{0}", pose);
    scorer.animView()->Play(Name(pose));
    UCamZoomMgr* const zoom = ZoomOf(*_matchView);
    // The head's position is read once, when the pose begins.
    if (zoom && scorer.model->head()) zoom->SetZoom(scorer.model->head()->transform.position(), ZoomType::eGoal);
}

void MatchStateViewGoal::PlaySecondPoseWhenDue() {
    const std::vector<std::string>& poses = m_goalOwnerViewer->player()->m_goalPos;
    AnimationView& clips = *m_goalOwnerViewer->animView();
    const ClipState* const first = clips.animation() ? clips.animation()->Find(poses[0]) : nullptr;
    // If the first clip can't be found, it counts as finished, and the second pose starts at once.
    // With a single pose, the count stays at 1 until Exit().
    if (poses.size() < 2 || (first && first->isPlaying())) return;
    m_posesBegun = 2;
    Debug::LogWarningFormat("进球秀第第二个动作是：{0}", poses[1]);
    clips.CrossFade(Name(poses[0]), Name(poses[1]), CoreConst::CROSS_FADE_LENGTH);
}

void MatchStateViewGoal::Exit() {
    if (UCamZoomMgr* const zoom = ZoomOf(*_matchView)) zoom->ReleaseZoom();
    if (m_goalOwnerViewer) m_goalOwnerViewer->animView()->Stop();
    m_goalOwnerViewer = nullptr;
    // The next goal must begin with the first pose again.
    m_posesBegun = 0;
}

// --- overtime

void MatchStateViewOverTime::Enter() {
    // Must come before the next line, because it finds the crown's wearer through the old
    // `mvpPlayer`. The new value may be null.
    TakeCrownOff();
    _matchView->mvpPlayer = MatchStateViewBegin::CalcMvp(match());
    // While the match's view is disabled, there is no message and no flight, so the next Update()
    // can show the rule directly.
    if (_matchView->enabled()) {
        ShowDrawMessage();
        FlyCamera();
    }
    ViewBase::ReturnToPool(m_uiOverTime, kOvertimePanel);
}

void MatchStateViewOverTime::ShowDrawMessage() {
    UIManager& screens = *UIManager::Current();
    m_goDrawGameMsg = screens.CreateUI("msg/Msg_DrawGame", &BasePanel(), ResourceTag::etGameMatch);
    if (!m_goDrawGameMsg) return;
    // Made transparent before the message becomes active, so that the word isn't visible before
    // its clip plays.
    if (auto* const word = GameUtils::GetComponentInChild<Widget>(m_goDrawGameMsg.get(), "Sprite")) word->set_alpha(0);
    m_goDrawGameMsg->SetActive(true);
    PlayClip(*m_goDrawGameMsg, "Msg_Draw");
    screens.BringPanelForward(m_goDrawGameMsg.get());
}

void MatchStateViewOverTime::FlyCamera() {
    SceneObject* const tracks = ViewBase::TryGetObject(kOvertimeCamera);
    if (!tracks) return Debug::LogError("can not find goOverTime prefab.");
    ObjectPoolManager::Instance().ResetParent(tracks, nullptr);
    tracks->SetActive(true);
    const Player* const me = _matchView->mainRole();
    m_trackPlayer.emplace(*_matchView).LoadTrack(tracks);
    // Track 0 is for the home side. The away side gets track 1, and so does a client without a
    // main role.
    m_trackPlayer->Play(me && me->m_team->m_side == TeamSide::eHome ? 0 : 1);
    // Comes last, because LoadTrack() needs the object.
    ViewBase::ReleaseObject(tracks, kOvertimeCamera);
}

void MatchStateViewOverTime::Update(float deltaTime) {
    if (m_trackPlayer) m_trackPlayer->Update(deltaTime);
    const bool isFlying = m_trackPlayer && m_trackPlayer->m_play();
    // The flag is set only once no flight is running, and Exit() doesn't clear it. So in a second
    // overtime the rule isn't shown, and the message stays until Exit().
    if (!isFlying && !std::exchange(m_bPlayOverTime, true)) _ShowRule();
}

void MatchStateViewOverTime::_ShowRule() {
    RemoveDrawMessage();
    m_uiOverTime = ShowFromPool(kOvertimePanel);
    if (m_uiOverTime) UIManager::Current()->BringPanelForward(m_uiOverTime.get());
}

void MatchStateViewOverTime::RemoveDrawMessage() {
    // Called when the rule appears and again on exit. The second call finds an empty reference and
    // does nothing.
    if (SceneObject* const message = std::exchange(m_goDrawGameMsg, nullptr).get()) message->Destroy();
}

void MatchStateViewOverTime::Exit() {
    ViewBase::ReturnToPool(m_uiOverTime, kOvertimePanel);
    // The phase can end during the flight, so the track player is dropped here.
    m_trackPlayer.reset();
    RemoveDrawMessage();
}

}  // namespace hc
