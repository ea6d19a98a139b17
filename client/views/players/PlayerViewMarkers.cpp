// PlayerView's markers, at the player's feet and over his head.
#include "client/account/MainPlayer.h"
#include "client/common/Geometry.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/hud/boards/UIMatchMessageBlob.h"
#include "client/views/MatchView.h"
#include "client/views/RenderQueue.h"
#include "client/views/ViewPaths.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/SkillBuff.h"
#include "matchcore/players/Stamina.h"
#include "stage/play/Animator.h"
#include "stage/render/Camera.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr const char* kTired = "Prefab/Effect/Tired";
constexpr const char* kDefenceCircle = "prefab/indicator/circle_2";
constexpr const char* kAlleyoopTip = "Prefab/Indicator/AlleyoopTip";

constexpr float kCrownScale = 1.5f;

constexpr Colour kOutsideLine = {0, 0.21176471f, 1, 1};

}  // namespace

void PlayerView::InitPreloadList(PreloadList& list) {
    using Info = PlayerInfoVisualizer;
    for (const char* path : {kTired, Info::kCircle, kDefenceCircle, Info::kPlate, Info::kCounter, Info::kStrengthBar,
                             kAlleyoopTip, ViewPaths::kBallMarker}) {
        list.InsertUnique(path, 1);
    }
}

SceneObject* PlayerView::TakeMarker(const std::string& path, float height, float scale) {
    SceneObject* const marker =
        sceneObject() ? TakeFromPool(path, sceneObject(), Vector3::up * height, scale) : nullptr;
    if (marker) marker->transform.set_localRotation(Quaternion::identity);
    return marker;
}

void PlayerView::HideMarkers() {
    HideIndicator();
    ShowBallOwnerIndicator(false);
    RemoveSpeechBubble();
    if (_infoVisualizer) _infoVisualizer->SetActive(false);
}

void PlayerView::ReturnMarkersToPool() {
    ReturnToPool(m_goBallOwnerIndicator, ViewPaths::kBallMarker);
    ReturnToPool(m_goEffectTired, kTired);
    ReturnToPool(m_goAlleyoopTip, kAlleyoopTip);
    ReturnToPool(_circle_2, kDefenceCircle);
    SetCrownState(false);
}

void PlayerView::UpdateMarkers(float deltaTime) {
    GiveWayToStar(deltaTime);
    PlaceCrown();
    _infoVisualizer->LateUpdate();
    ShowBillboard(_infoVisualizer->goPlayerInfo());
    ShowBillboard(_infoVisualizer->goCountDown());

    // The engine also accepts calls for a lob, and keeps the players' opponents, in scenes without name plates. These
    // scenes show neither.
    const SceneObject* const plate = _infoVisualizer->goPlayerInfo();
    const bool isPlateShown = plate ? plate->activeSelf() : _player.match->curState() == MatchStateType::ePlaying;
    const bool isMarked = isPlateShown && !m_isPosing && !m_star && !m_isFadedOut;
    if (m_goAlleyoopTip) m_goAlleyoopTip->SetActive(isMarked && m_isReadyForLob);
    ShowBillboard(m_goAlleyoopTip.get());

    if (!_circle_2 && _player.defenceCircle) _circle_2 = TakeMarker(kDefenceCircle, 0.03f, 1);
    // The circle marks only the opponent whom the local player guards now, not those whom he guarded before.
    const Player* const me = _matchView.mainRole();
    if (_circle_2) _circle_2->SetActive(isMarked && me && me->m_defenseTarget == &_player);
}

// Adapts this player to a close-up of the star, the player on whom the camera focuses. Markers on the floor are hidden.
// The star himself is shown in colour, even if he is a rival. When the star has scored, the other players fade out, and
// stay hidden until the close-up ends. Only players far behind the star, and not in line with him, stay visible: see
// CrowdsStar().
void PlayerView::GiveWayToStar(float deltaTime) {
    model->FadeTo(!m_isFadedOut, deltaTime);
    if (_shadow && _matchView.m_shadowEffect) {
        const Vector3& whole = _matchView.m_shadowEffect->transform.localScale();
        _shadow->transform.set_localScale(whole * (1 - model->faded()));
        _shadow->SetActive(model->faded() < 1);
    }
    // After the match's last basket, the close-up continues until the ending is shown.
    if (_player.match->curState() == MatchStateType::eOver && !m_isPosing) return;
    const Player* const star = _matchView.m_cam ? _matchView.m_cam->star() : nullptr;
    if (std::exchange(m_star, star) != star) GreyIfRival();
    m_isFadedOut = !m_isPosing && (CrowdsStar() || (m_star && m_isFadedOut) || _matchView.IsLeaving(_player));
    if (_infoVisualizer) _infoVisualizer->SetCircleHidden(m_star != nullptr);
    if (m_goBallOwnerIndicator) {
        m_goBallOwnerIndicator->SetActive(m_isBallOwner && !m_star && !GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
    }
}

bool PlayerView::CrowdsStar() const {
    // Players only fade out if the star is within kNearStar of the camera. Players who are more than kFarBehind behind
    // the star stay visible, unless they are in line with him: they would stick out from behind him.
    constexpr float kNearStar = 13, kFarBehind = 5;        // metres
    constexpr float kHalfStar = 0.8f, kHalfPlayer = 0.3f;  // half widths in metres; the star spreads his arms
    const PlayerView* const star = m_star && m_star != &_player ? _matchView.GetPlayerView(m_star->index) : nullptr;
    const bool isCloseUp = _player.match->curState() == MatchStateType::eGoal && _matchView.m_cam &&
                           _matchView.m_cam->m_Zoom->m_bZoomState();
    if (!star || !star->transform() || !isCloseUp) return false;
    const Vector2 eye = GameUtils::StripV3Y(_matchView.m_cam->transform().position());
    const Vector2 toStar = GameUtils::StripV3Y(star->transform()->position()) - eye;
    const Vector2 toMe = GameUtils::StripV3Y(transform()->position()) - eye;
    const float distance = Length(toStar);
    if (distance >= kNearStar) return false;
    const Vector2 ahead = Normalized(toStar);
    const float depth = Dot(toMe, ahead), aside = Length(toMe - ahead * depth);
    return depth < distance + kFarBehind || aside < kHalfStar * depth / distance + kHalfPlayer;
}

// Turns an object to the camera, and gives it the same size on the screen at any distance.
void PlayerView::ShowBillboard(SceneObject* target) const {
    constexpr float kTrueSizeAt = 12.5f;  // distance from the camera, in metres, at which the object's scale is 1
    const Camera* const camera = target && target->activeInHierarchy() ? _matchView.CameraOfPlayers() : nullptr;
    if (!camera) return;
    const Transform& eye = camera->transform();
    const float size =
        Distance(eye.position(), target->transform.position()) / (transform()->localScale().y * kTrueSizeAt);
    target->transform.set_forward(eye.forward());
    target->transform.set_localScale({size, size, 1});
}

// ---- the circle of the controlled player

bool PlayerView::isInsideLine() const {
    return _player.match->mCurScene->mGround->In3PointRange(_player.position().xz());
}

void PlayerView::ShowIndicator(const Colour& colour, bool enableAnimation) {
    if (!_infoVisualizer || _player.m_roleInfo.acc_id != MainPlayer::Instance().AccountID()) return;
    m_goTeamIndicator = _infoVisualizer->circleGo();
    if (!m_goTeamIndicator) return;

    m_goTeamIndicator->SetActive(!GlobalConst::GIS_RECORD_VEDIO_HIDE_PART() &&
                                 _player.operMode() == PlayerOperMode::Input);
    if (auto* const animator = m_goTeamIndicator->GetComponent<Animator>()) animator->set_enabled(enableAnimation);
    m_wasInsideLine = isInsideLine();
    UpdateIndicator(*m_wasInsideLine ? colour : kOutsideLine);
}

void PlayerView::HideIndicator() {
    if (m_goTeamIndicator) m_goTeamIndicator->SetActive(false);
}

void PlayerView::UpdateIndicator(const Colour& colour) {
    Sprite* const ring = m_goTeamIndicator ? m_goTeamIndicator->GetComponentBelow<Sprite>() : nullptr;
    if (ring) ring->set_colour(colour);
}

void PlayerView::UpdateIndicatorColor() {
    if (!m_goTeamIndicator || !isMainRole()) return;
    const bool isInside = isInsideLine();
    if (std::exchange(m_wasInsideLine, isInside) != isInside)
        UpdateIndicator(isInside ? GlobalConst::YELLOW : kOutsideLine);
}

// ---- other markers

void PlayerView::ShowBallOwnerIndicator(bool show) {
    // After the final buzzer, somebody may still pick the ball up.
    m_isBallOwner = show && _player.match->curState() != MatchStateType::eOver;
    if (m_isBallOwner && !m_goBallOwnerIndicator)
        m_goBallOwnerIndicator = TakeMarker(ViewPaths::kBallMarker, 0.04f, 0.5f);
    if (!m_goBallOwnerIndicator) return;
    m_goBallOwnerIndicator->SetActive(m_isBallOwner && !GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
    GameUtils::SetRenderQueue(m_goBallOwnerIndicator.get(), RenderQueue::IndicatorRings);
}

void PlayerView::OnBuffStateChanged(SkillBuff* buff) {
    if (buff->m_name != BuffName::Alleyoop || !_matchView.IsOnMyTeam(&buff->player())) return;
    ShowAlleyoopTipView(buff->m_state() != BuffState::None, buff);
}

// UpdateMarkers() shows and hides the sign.
void PlayerView::ShowAlleyoopTipView(bool show, const SkillBuff* buff) {
    m_isReadyForLob = show;
    if (show && !m_goAlleyoopTip) m_goAlleyoopTip = TakeMarker(kAlleyoopTip, 1.8f * ToFloat(_player.scale().y), 0.5f);
    if (!show || !buff || !m_goAlleyoopTip) return;

    // A point guard's icon is black until he can throw the lob. Others keep their icon's colour, unless the sign comes
    // from the pool and is still black.
    constexpr Colour kWaiting = {0, 0, 0, 1};
    auto* const icon = GameUtils::GetComponentInChild<Widget>(m_goAlleyoopTip.get(), "Tip/Icon");
    const bool isPointGuard = buff->player().m_position == core::PositionType::PT_PG;
    if (!icon || (!isPointGuard && icon->colour() != kWaiting)) return;
    icon->set_colour(isPointGuard && buff->m_state() != BuffState::Active ? kWaiting : Colour());
}

void PlayerView::RemoveSpeechBubble() {
    UIMatchMessageBlob* const bubbles = _matchView.messageBlobs(_player.m_team->m_side == TeamSide::eHome);
    if (bubbles) bubbles->RemoveCurrnetBlob(&_player);
}

void PlayerView::SetCrownState(bool open) {
    if (!open) return ReturnToPool(m_crown, ViewPaths::kCrown);
    if (m_crown || !sceneObject() || !model->root()) return;
    m_crown = TakeFromPool(ViewPaths::kCrown, model->root(), {0, 0, 2}, kCrownScale);
    if (!m_crown) return;
    m_crown->transform.set_localRotation(Quaternion::identity);
    m_crown->SetActive(true);
    m_topOfHead = model->GetBone("HeadNub");
}

// Puts the crown on the player's head, and shrinks it while he fades out. If his model lacks a bone of the head, or the
// crown has no mesh, it stays above him.
void PlayerView::PlaceCrown() {
    constexpr float kAboveSkull = 0.12f;
    if (!m_crown) return;
    m_crown->SetActive(model->faded() < 1);
    Transform& crown = m_crown->transform;
    crown.set_localScale(Vector3::one * (kCrownScale * (1 - model->faded())));

    const auto* const band = m_crown->GetComponentBelow<MeshRenderer>();
    if (!band || !m_topOfHead || !model->head()) return;
    const Vector3 top = m_topOfHead->transform.position();
    const Vector3 up = Normalized(top - model->head()->transform.position());
    const Quaternion upright = model->root()->transform.rotation();
    crown.set_rotation(Quaternion::FromToRotation(upright * Vector3::forward, up) * upright);
    // The crown's template may hold its mesh at any height.
    crown.set_position(top + up * kAboveSkull + crown.position() - band->transform().position());
}

void PlayerView::UpdateTired() {
    const Stamina& stamina = *_player.m_stamina;
    const bool isTired = !m_isPosing && !m_isFadedOut && stamina.m_maxStamina > IM::Number::zero &&
                         stamina.m_curStamina / stamina.m_maxStamina < Stamina::fInsufficientValue;
    if (std::exchange(m_tired, isTired) == isTired) return;
    if (!m_goEffectTired) m_goEffectTired = TakeMarker(kTired, 0, 1);
    if (m_goEffectTired) m_goEffectTired->SetActive(isTired);
}

}  // namespace hc
