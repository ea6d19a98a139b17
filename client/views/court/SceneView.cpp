/*
 * Creates the views of the basket and the balls, prepares the loaded court and seats the
 * spectators. OnEnable runs both Init and InitObjects, and InitObjects runs again when loading
 * completes, so their steps check what already exists before they create anything. Ball views are
 * owned by the child slots, while _ballViews lists the same views in order of creation. The slots
 * and the list must therefore change together, as they do in OnBallCreated and OnBallDestroyed.
 */
#include "client/views/court/SceneView.h"

#include <algorithm>

#include "base/ParseNumber.h"
#include "client/common/Hierarchy.h"
#include "client/common/TagDef.h"
#include "client/hud/HudParts.h"
#include "client/views/MatchView.h"
#include "client/views/RenderQueue.h"
#include "client/views/ViewPaths.h"
#include "client/views/cameras/ShowMarkers.h"
#include "client/views/court/BallView.h"
#include "client/views/court/BasketView.h"
#include "client/views/court/SectorOverlay.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/UBasketball.h"
#include "stage/effects/Path.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

int SlotOf(uint32_t ballId) {
    // Slot 0 belongs to the basket, so the ball with id 0 gets slot 1 and the ball with id 2 gets
    // slot 3.
    return SceneView::ViewType::Ball + static_cast<int>(ballId);
}

}  // namespace

SceneView::SceneView(GameScene& gameScene, MatchView& matchView)
    : ViewBase(SlotOf(gameScene.match.m_maxBallCount))
    , mSceneInfo(gameScene.match.sceneInfo)
    , _gameScene(gameScene)
    , _matchView(matchView) {}

BasketView* SceneView::basketView() const {
    return GetChild<BasketView>(ViewType::Basket);
}

BallView* SceneView::GetBallView(uint32_t id) const {
    return GetChild<BallView>(SlotOf(id));
}

BallView* SceneView::GetBallViewByOwner(const Player* owner) const {
    // With nullptr as `owner`, this finds the oldest ball that nobody holds.
    const auto found =
        std::ranges::find(_ballViews, owner, [](const BallView* view) { return view->ball()->m_owner(); });
    return found == _ballViews.end() ? nullptr : *found;
}

BallView* SceneView::GetBallViewOwner() const {
    return _ballViews.empty() ? nullptr : _ballViews.front();
}

void SceneView::RegisterListeners() {
    _gameScene.AddListener(this, 0);
    _gameScene.match.m_stateMachine->AddListener(this, 0);
}

void SceneView::UnregisterListeners() {
    _gameScene.match.m_stateMachine->RemoveListener(this);
    _gameScene.RemoveListener(this);
}

void SceneView::OnEnable() {
    Init();
    InitObjects();
}

void SceneView::Init() {
    if (!basketView()) SetChild(ViewType::Basket, std::make_unique<BasketView>(*_gameScene.mBasket, *this));
    // Balls that were created before this view began to listen were never reported to it, so their
    // views are made here.
    for (const auto& ball : _gameScene.balls) {
        if (!GetBallView(ball->m_id)) OnBallCreated(ball.get());
    }
}

void SceneView::InitObjects() {
    // While another scene is active, the searches below would look through the wrong objects.
    // OnLoadingCompleteImpl calls this again later.
    if (Scenes::Instance().active() != mSceneInfo->resourceId) return;
    const World& world = World::Instance();

    // Markers in the scene itself take precedence over the common prefab. If neither is found, the
    // list stays empty and the next call tries again.
    if (m_endings.empty()) {
        const SceneObject* endings = world.Find("Endings");
        if (!endings) endings = MakeForMatch("Prefab/Camera/Endings", nullptr);
        if (endings) m_endings.push_back(ParseEnding(*endings));
    }

    GameUtils::SetRenderQueue(world.FindByTag(TagDef::playground), RenderQueue::PlayGround);
    for (const SceneObject* line : world.FindAllByTag(TagDef::groundline)) {
        if (auto* const renderer = line->GetComponent<Renderer>()) {
            renderer->OwnMaterial().renderQueue = RenderQueue::PlayGroundLine;
        }
    }

    // The parent of the shadows also marks that the spectators have been created. It is made even
    // if the scene has no "Points", so such a scene is not searched again.
    if (!_audiencesShadow) _CreateAudiences();
}

SceneView::Ending SceneView::ParseEnding(const SceneObject& root) {
    Ending ending;
    for (size_t i = 0; i < ending.winPoses.size(); ++i) {
        // The names count from 1: index 0 reads "WinPos1" and "LosePos1", and index 2 reads
        // "WinPos3" and "LosePos3".
        ending.winPoses[i] = GameUtils::FindComponent<UResultPose>(&root, Format("WinPos{0}", i + 1));
        ending.losePoses[i] = GameUtils::FindComponent<UResultPose>(&root, Format("LosePos{0}", i + 1));
    }
    ending.winPath = GameUtils::FindComponent<Path>(&root, "WinPath");
    ending.losePath = GameUtils::FindComponent<Path>(&root, "LosePath");
    ending.winLookAt = root.FindDeep("WinLookAt");
    ending.loseLookAt = root.FindDeep("LoseLookAt");
    // Inactive objects are searched too. Without a UPathTime, the time stays 0.
    if (const auto* const length = root.GetComponentBelow<UPathTime>(Inactive::Include)) ending.time = length->time;
    return ending;
}

// ---- spectators

void SceneView::_CreateAudiences() {
    _audiencesShadow = SceneObject::Create("audiencesShadow");
    _audiences.clear();
    const SceneObject* const points = World::Instance().Find("Points");
    if (!points) return;
    for (SceneObject* point : points->children()) {
        if (point->activeSelf()) SeatSpectator(*point, *_audiencesShadow);
    }
}

// Creates a spectator and his shadow. All shadows share a mesh and a material, so they are drawn with instancing.
void SceneView::SeatSpectator(SceneObject& point, SceneObject& shadows) {
    const auto& audiences = mSceneInfo->audiences;
    // A point's name is the number by which the scene's data refers to it: the point "12" gets the
    // spectator whose pointId is 12. A point without a record stays empty and gets no shadow
    // either.
    const auto record = std::ranges::find(audiences, ParseOr<uint32_t>(point.name), &core::Audience::pointId);
    SceneObject* const figure =
        record == audiences.end() ? nullptr : MakeForMatch(Format("Prefab/DynObject/Audience/{0}", record->id), &point);
    if (!figure) return;

    // The figure takes over the place and direction of its point but keeps the scale it was made
    // with.
    figure->transform.set_local({}, Quaternion::identity, figure->transform.localScale());
    GameUtils::RepalceToonShader(figure, false, false);
    for (SceneObject* part : figure->children()) part->layer = Layer("points");
    _audiences.emplace_back(figure);

    // Shadows hang below their own parent instead of the figures, so ShowAudiencesShadows can
    // switch them all at once. Hiding the figures alone therefore leaves the shadows visible. The
    // position is set in world space, slightly above the point.
    if (SceneObject* const shadow = MakeForMatch(ViewPaths::kShadow, &shadows)) {
        shadow->transform.set_position(point.transform.position() + Vector3{0, 0.04f, 0});
    }
}

void SceneView::ShowAudiences(bool isShow) {
    for (const Ref<SceneObject>& figure : _audiences) {
        if (figure) figure->SetActive(isShow);
    }
}

void SceneView::ShowAudiencesShadows(bool isShow) {
    if (_audiencesShadow) _audiencesShadow->SetActive(isShow);
}

// ---- balls

void SceneView::OnBallCreated(UBasketball* ball) {
    auto view = std::make_unique<BallView>(*ball, *this);
    // The pointer is taken before the move, which leaves `view` empty. A view that SetChild hands
    // back is destroyed and never enters _ballViews.
    BallView* const made = view.get();
    if (const auto refused = SetChild(SlotOf(ball->m_id), std::move(view))) return refused->Destroy();
    _ballViews.push_back(made);
}

void SceneView::OnBallDestroyed(UBasketball* ball) {
    BallView* const view = GetBallView(ball->m_id);
    if (!view) return;
    view->Destroy();
    // The plain pointer has to leave the list now, because the view is freed at the next OnUpdate.
    // Until then m_endedBalls owns it, and its slot is already empty for another ball with this
    // id.
    std::erase(_ballViews, view);
    m_endedBalls.push_back(SetChild(SlotOf(ball->m_id), nullptr));
}

void SceneView::OnEnterState(MatchState* lastState, MatchState* state) {
    using enum MatchStateType;
    const MatchStateType type = state->m_eState;
    // Other states leave the shadow setting as it was.
    if (type != eOpening && type != eBegin && type != eTipOff && type != eFreeThrowStart) return;
    for (BallView* view : _ballViews) view->SetShadow(type != eOpening);
}

void SceneView::OnDrawGizmos() {
    if (mDebugDraw) DrawSectorOverlay(_gameScene);
}

}  // namespace hc
