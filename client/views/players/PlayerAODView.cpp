/*
 * Shows a marker at an attacker's feet while the local player guards him. Loading takes the marker
 * from the pool and finds its renderer, without which the late update does nothing. In each late
 * update isGuardedByMe() decides whether the marker is visible, and a visible one gets its colour
 * from the AOD's zone and its heading from the owner's direction to the basket.
 */
#include "client/views/players/PlayerAODView.h"

#include "client/common/GlobalConst.h"
#include "client/views/MatchView.h"
#include "client/views/RenderQueue.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {
constexpr const char* kFan = "prefab/indicator/aod";
}

std::string PlayerAODView::name() const {
    return Format("PlayerAODView({0})", _aod.owner);
}

void PlayerAODView::InitPreloadList(PreloadList& list) {
    list.InsertUnique(kFan, 1);
}

void PlayerAODView::OnLoadingCompleteImpl() {
    // A repeated call keeps the marker already taken, so that a second one can't replace it and
    // leave the first outside the pool.
    if (mIndicator) return;
    mIndicator = TakeFromPool(kFan, _playerView.sceneObject(), Vector3::up * 0.02f);
    m_fan = mIndicator ? mIndicator->GetComponentBelow<Renderer>(Inactive::Include) : nullptr;
    if (!m_fan) return Debug::LogError("pnk--mIndicator is null");
    m_fan->material->renderQueue = RenderQueue::IndicatorAod;
}

bool PlayerAODView::isGuardedByMe() const {
    const Player& owner = _aod.owner;
    if (owner.match->curState() != MatchStateType::ePlaying || owner.m_team->m_role != MatchRole::eOffense)
        return false;
    const MatchView& view = *_playerView.matchView();
    const Player* const me = view.mainRole();
    // A view without a camera counts as one without a star, so it doesn't hide the marker.
    return me && me->m_defenseTarget == &owner && !(view.m_cam && view.m_cam->star()) && !_playerView.isFadedOut();
}

void PlayerAODView::OnLateUpdate(float deltaTime) {
    if (!m_fan) return;
    mIndicator->SetActive(isGuardedByMe() && !GlobalConst::GIS_RECORD_VEDIO_HIDE_PART());
    if (!mIndicator->activeSelf()) return;

    static const Name slot("_Color");
    const DefenseZone zone = _aod.m_zone();
    const Colour colour = zone == DefenseZone::eBest    ? GameUtils::green
                          : zone == DefenseZone::eValid ? GameUtils::yellow
                                                        : GameUtils::red;
    m_fan->material->SetValue(slot, {colour.r, colour.g, colour.b, 0.5f});

    const Vector3 toBasket = GameUtils::HorizonalNormalized(ToStage(_aod.owner.dirToBasket), {});
    // A zero vector has no heading, so the marker then keeps its last rotation.
    if (toBasket != Vector3::zero) mIndicator->transform.set_forward(toBasket);
}

void PlayerAODView::OnDestroy() {
    // The renderer belongs to the marker, so this reference is dropped before the marker goes back
    // for reuse.
    m_fan = {};
    ReturnToPool(mIndicator, kFan);
}

}  // namespace hc
