#include "client/views/court/BallView.h"

#include <algorithm>
#include <cmath>

#include "client/common/Hierarchy.h"
#include "client/hud/input/InputManager.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/views/MatchView.h"
#include "client/views/ViewPaths.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/court/SceneView.h"
#include "client/views/effects/UEffectSelfDestroy.h"
#include "client/views/players/PlaneShadow.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/actions/Block.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/states/StoppageStates.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"
#include "stage/objects/Instantiate.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

// The ball is drawn a little larger than it is, so that it can be seen on a phone.
constexpr float kShownSize = 1.2f;

// The colour in which a free ball flashes. White would look like a missing texture, above all while time stands still.
constexpr Vector4 kSunYellow = {1, 0.83f, 0.18f, 1};

const Name kColour{"_Color"};

IM::Number ToEngineTime(float seconds) {
    return IM::Number::Raw(static_cast<int64_t>(seconds * IM::Number::FRACTION_RANGE));
}

IM::Vector3 ToEngine(const Vector3& place) {
    const auto number = [](float value) { return IM::Number::Raw(std::lround(value * IM::Number::FRACTION_RANGE)); };
    return {number(place.x), number(place.y), number(place.z)};
}

float LengthOf(const IM::Vector3& vector) {
    return ToFloat(vector.magnitude());
}

// Returns the share of the remaining distance that an object must cover in this frame, to arrive `secondsLeft` after
// the frame. Returns 1 if no time is left, also in a paused frame, in which `deltaTime` is 0.
float LerpFactor(float deltaTime, float secondsLeft) {
    return secondsLeft > 0 ? deltaTime / (deltaTime + secondsLeft) : 1;
}

// Returns whether the phase is a show, during which a ball that nobody holds is hidden.
bool IsShow(MatchStateType state) {
    using enum MatchStateType;
    return state == eOpening || state == eShowRule || state == ePlayerCloseUp || state == eOverTime;
}

// Returns whether players and ball get new positions when this phase begins.
bool BeginsAnew(MatchStateType state) {
    using enum MatchStateType;
    return IsShow(state) || state == eTipOff || state == eBegin || state == eFreeThrowStart;
}

// Returns whether the engine has cleared the court after the match. It does so shortly before the winners take their
// poses. From then on, the ball stays where it was last displayed.
bool IsClearedAway(const GameMatch& match) {
    const auto* const over = dynamic_cast<const MatchStateOver*>(match.m_stateMachine->m_curState);
    return over && over->endingPlaying;
}

}  // namespace

BallView::BallView(UBasketball& ball, SceneView& sceneView)
    : _ball(ball), _matchView(*sceneView.matchView()), m_simulator(ball.match.shootSimulation) {
    CreateObject();
    m_onGoal = ball.match.mCurScene->mBasket->onGoal.Add([this](UBasket*, UBasketball*) { _angleSpeed /= 2; });
}

std::string BallView::name() const {
    return Format("BallView({0})", _ball.m_id);
}

// The object survives a change of scene, because it may be created before the court's scene is loaded. OnDestroy()
// destroys it.
void BallView::CreateObject() {
    const SceneObject* const original =
        ResourceLoadManager::Instance().LoadPrefab(ViewPaths::kBall, true, ResourceTag::etGameMatch);
    if (!original) throw MissingError("There is no template of the ball.");
    m_object = Instantiate(*original);
    m_object->staysAcrossScenes = true;
    m_object->transform.set_localScale(Vector3::one * kShownSize);
    m_object->SetActive(true);
    PlaneShadow::AddTo(*m_object, _matchView.shadowDirection());

    m_renderer = m_object->GetComponentBelow<Renderer>();
    m_renderer->OwnMaterial();  // a copy, since a special ball gets another colour
    m_matOrig = m_renderer->material;
    auto spark = std::make_shared<Material>(*m_matOrig);
    spark->shader = "Unlit/Color";
    spark->SetValue(kColour, kSunYellow);
    m_sparkEffect.emplace(std::move(spark), *this, 0.25f, -1);
}

void BallView::OnEnable() {
    if (Player* const owner = _ball.m_owner()) {
        Debug::LogFormat("BallView.OnEnable, owner:{0}", owner->m_id());
        OnOwnerChanged(nullptr, owner, false);
    } else {
        Debug::Log("BallView.OnEnable, owner:null");
    }
    // The ball may be in a flight that began while this view was disabled.
    m_shootSolution = _ball.m_shootSolution();
    _time = ToFloat(_ball.m_fTime);
    m_smoothedPosition.Cut();
    ShowOrHide();
}

void BallView::RegisterListeners() {
    _ball.AddListener(this, 0);
    _ball.match.m_stateMachine->AddListener(this, 0);
}

void BallView::UnregisterListeners() {
    _ball.match.m_stateMachine->RemoveListener(this);
    m_onGoal = {};
    _ball.RemoveListener(this);
}

void BallView::OnDestroy() {
    m_sparkEffect->OnDestroy();
    if (_stateEffect) ReturnToPool(_stateEffect->goEffect, _stateEffect->strEffect);
    if (!m_object) return;
    m_object->SetActive(false);
    m_object->Destroy();
}

void BallView::SetVisible(bool isVisible) {
    m_isVisible = isVisible;
    ShowOrHide();
}

void BallView::ShowOrHide() {
    if (!m_object) return;
    if (!m_object->activeSelf()) m_smoothedPosition.Cut();
    m_object->SetActive(m_isVisible && (_ball.m_owner() || !isInShow()));
}

bool BallView::isInShow() const {
    const auto isPosing = [this](const Player* player) {
        const PlayerView* const view = _matchView.GetPlayerView(player->index);
        return view && view->isPosing();
    };
    const MatchStateType state = _ball.match.curState();
    return IsShow(state) || (state == MatchStateType::eOver && std::ranges::any_of(*_ball.match.playerMgr, isPosing));
}

void BallView::RestoreMaterial() {
    if (m_renderer) m_renderer->material = m_matOrig;
}

void BallView::SetSparkMaterial(const std::shared_ptr<Material>& material) {
    if (m_renderer) m_renderer->material = material;
}

// ---- helpers

PlayerModel* BallView::ModelOf(const Player* player) const {
    const PlayerView* const view = player ? _matchView.GetPlayerView(player->index) : nullptr;
    return view && view->sceneObject() ? view->model.get() : nullptr;
}

void BallView::PutInHand(SceneObject* bone) {
    if (!m_object || !bone) return;
    m_object->SetParent(bone);
    m_object->transform.set_localPosition({});
    m_object->transform.set_localScale(Vector3::one * (kShownSize / bone->transform.scale().y));
}

void BallView::Spin(const Vector3& axis, float speed) {
    _rotateAxis = axis;
    _angleSpeed = speed;
}

void BallView::BeginFlight() {
    if (_ball.m_owner()) return;
    m_shootSolution = {};
    _time = ToFloat(_ball.m_fTime);
    m_smoothedPosition.OnTargetChanged();
}

// Advances the view's clock, which also runs between the engine's simulation steps. If the clock is behind the engine,
// it catches up smoothly. If it is more than a step and a frame ahead, it waits.
void BallView::AdvanceClock(float engineTime, float deltaTime) {
    constexpr float kMoment = 0.15f, kFrame = 1.0f / 30;
    _time += deltaTime;
    _time += std::max(engineTime - _time, 0.0f) * std::min(deltaTime / kMoment, 1.0f);
    _time = std::min(_time, engineTime + ToFloat(_ball.match.deltaTime) + kFrame);
}

// ---- updates in each frame

void BallView::OnUpdate(float deltaTime) {
    if (!m_object) return;
    const BallState state = _ball.m_ballState();
    const bool isFree = state == BallState::eLoseBall || state == BallState::eRebound || state == BallState::eNone;
    const bool isCloseUp = _matchView.m_cam && _matchView.m_cam->star();
    m_sparkEffect->EnableFreqSpark(isFree && !isCloseUp);
    m_sparkEffect->Update(deltaTime);
    if (_ball.m_special) m_matOrig->SetValue(kColour, {0, 1, 0, 1});
}

void BallView::OnLateUpdate(float deltaTime) {
    if (!m_object) return;
    ShowOrHide();
    if (IsClearedAway(_ball.match)) return;
    UpdateClaim(deltaTime);
    const SceneObject* const hand = m_object->parent();
    const Vector3 place = m_smoothedPosition.Follow(hand ? hand->transform.position() : Fly(deltaTime), deltaTime);
    if (hand && m_smoothedPosition.isThere()) {
        m_object->transform.set_localPosition({});
    } else {
        m_object->transform.set_position(place);
    }
    MoveHandsToBall(deltaTime);
    Turn(deltaTime);
    UpdateStateEffect();
}

void BallView::Turn(float deltaTime) {
    constexpr float kDegreesPerUnit = 150;
    const bool isAtRest = _ball.curVel == IM::Vector3::zero && _ball.m_ballState() == BallState::eLoseBall;
    if (_angleSpeed == 0 || _rotateAxis == Vector3::zero || isAtRest) return;
    Transform& place = m_object->transform;
    const Quaternion turn = Quaternion::AngleAxis(_angleSpeed * deltaTime * kDegreesPerUnit, Normalized(_rotateAxis));
    place.set_rotation((turn * place.rotation()).Normalized());
}

Vector3 BallView::Fly(float deltaTime) {
    const BallState state = _ball.m_ballState();
    if (state == BallState::eUseBall_Pass || state == BallState::eUseBall_Alleyoop) {
        FlyPass(deltaTime);
        return m_passPlace;
    }
    const bool isShot = state == BallState::eUseBall_Shoot || state == BallState::eOnBasket;
    const bool isMoving = isShot ? static_cast<bool>(_ball.m_shootSolution()) : _ball.curVel != IM::Vector3::zero;
    if (isMoving) AdvanceFlight(deltaTime);
    const auto placeIn = [&](float seconds) { return isMoving ? PlaceAt(_time + seconds) : ToStage(_ball.position()); };
    if (m_claim) return placeIn(0) + BendToHand(placeIn(m_claim->seconds), deltaTime);
    if (std::exchange(m_bend, 0) > 0) m_smoothedPosition.OnTargetChanged();
    return placeIn(0);
}

void BallView::FlyPass(float frameTime) {
    const float before = _time;
    AdvanceClock(ToFloat(_ball.m_passTime), frameTime);
    IM::Vector3 hands;
    if (_time <= before || !_ball.FindPassTarget(hands)) return;
    // The hands of a running catcher move only once per simulation step. The ball may reach them before he closes them,
    // and would then move in jerks. So the target of the pass follows his hands smoothly.
    constexpr float kToFollow = 0.033f;
    m_passTarget = Lerp(m_passTarget.value_or(ToStage(hands)), ToStage(hands), frameTime / kToFollow);
    // A long frame is split into parts. Otherwise the ball would fly past its target, and then through the floor.
    constexpr float kFrame = 1.0f / 30;
    for (float left = _time - before; left > 0; left -= kFrame) StepPass(std::min(left, kFrame));
}

void BallView::StepPass(float deltaTime) {
    const Vector3 from = m_passPlace, target = *m_passTarget;
    const float distance = GameUtils::HorizonalDistance(target, from);
    const float passSpeed = ToFloat(_ball.m_passSpeed);
    if (IsNearlyEqual(distance, 0) && _ball.match.curState() == MatchStateType::eOver) return DropPass(deltaTime);
    if (IsNearlyEqual(distance, 0) || passSpeed <= 0) return;

    const float step = std::min(distance, passSpeed * deltaTime);
    Vector3 to = from + GameUtils::HorizonalNormalized(target, from) * step;
    to.y += _vertVel * deltaTime + _gravity * deltaTime * deltaTime / 2;
    m_passPlace = to;

    constexpr float kBounceHeight = 0.1f;
    if (to.y - ToFloat(_ball.m_ballRadius) <= kBounceHeight && _vertVel <= 0) _vertVel = -_vertVel;

    // On the last part of the flight, gravity is chosen so that the ball arrives at the target's height.
    const bool isLastLeg = _ball.m_passType == BallPassType::Parabola
                               ? _vertVel <= 0
                               : _ball.m_passType == BallPassType::Ground && _vertVel >= 0;
    if (isLastLeg) {
        // Shorter times are treated like this one, since they would need an extremely high gravity.
        constexpr float kShortest = 0.1f;
        const float left = std::max((distance - step) / passSpeed, kShortest);
        _gravity = (target.y - to.y - left * _vertVel) * 2 / (left * left);
    }
    _gravity = std::min(0.0f, _gravity);
    _vertVel += _gravity * deltaTime;
}

// Lets a pass fall to the floor, since nobody will catch it after the end of the match.
void BallView::DropPass(float deltaTime) {
    constexpr float kGravity = -9.8f, kBounce = -0.6f;
    const float radius = ToFloat(_ball.m_ballRadius);
    _vertVel += kGravity * deltaTime;
    m_passPlace.y += _vertVel * deltaTime;
    if (m_passPlace.y >= radius) return;
    m_passPlace.y = radius;
    _vertVel *= kBounce;
}

// Advances a shot, and the fall after it. The view has its own clock, so the fall may begin earlier or later than in
// the engine.
void BallView::AdvanceFlight(float deltaTime) {
    const bool isShot = static_cast<bool>(_ball.m_shootSolution());
    if (isShot && !m_shootSolution) {
        constexpr float kFurthest = 0.3f;  // metres by which the start of the shot may differ from the ball's position
        m_shootSolution = _ball.m_shootSolution();
        const Vector3 place = m_object->transform.position();
        const PlayerModel* const shooter = ModelOf(_ball.m_actor);
        const Vector3 hand = shooter && shooter->ball() ? shooter->ball()->transform.position() : place;
        m_shootSolution.m_vStartPos = ToEngine(MoveTowards(place, hand, kFurthest));
    } else {
        const bool isInFall = m_shootSolution && !isShot;
        AdvanceClock(ToFloat(_ball.m_fTime + (isInFall ? m_shootSolution->m_fTime : IM::Number::zero)), deltaTime);
    }
}

Vector3 BallView::PlaceAt(float seconds) {
    IM::Number time = ToEngineTime(seconds);
    if (const auto onShot = m_shootSolution.GetPosition(time)) return ToStage(*onShot);
    if (m_shootSolution) time = std::max(time - m_shootSolution->m_fTime, IM::Number::zero);
    const bool isShot = static_cast<bool>(_ball.m_shootSolution());
    const IM::Vector3& from = isShot ? m_shootSolution->m_vFinPos : _ball.initPos();
    const IM::Vector3& velocity = isShot ? m_shootSolution->m_vFinVel : _ball.initVel();
    LoseBallSimResult fall = m_simulator.DoSimulate(from, velocity, time, time);
    IM::Vector3 place = fall.vecPos;
    if (fall.bStop) {
        // Because of rounding, the simulation may mistake a bounce for the final stop, for up to a hundredth of a
        // second. The ball would then jump back. So if its position a hundredth of a second earlier is further along,
        // that position is used.
        const IM::Number before = std::max(time - IM::Number::Raw(12), IM::Number::zero);
        fall = m_simulator.DoSimulate(from, velocity, before, before);
        const auto way = [&](const IM::Vector3& to) { return MatchUtils::HorizonalDistance(from, to); };
        if (way(fall.vecPos) > way(place)) place = fall.vecPos;
    }
    _ball.match.mCurScene->mGround->BoundInZone(place);
    return ToStage(place);
}

// ---- catching and blocking

// Finds the player who is about to get or block the ball. Between two simulation steps, counts down the time until he
// does.
void BallView::UpdateClaim(float deltaTime) {
    const std::optional<BallClaim> before = std::exchange(m_claim, FindClaim(_ball, m_claim));
    if (!m_claim || !before || before->state != m_claim->state) return;
    m_claim->seconds = std::clamp(before->seconds - deltaTime, 0.0f, m_claim->seconds);
}

// Returns the current position of the ball bone of the player who claims the ball. His clip moves this bone with his
// hand.
Vector3 BallView::ClaimingHandPosition() const {
    const PlayerModel* const model = ModelOf(&m_claim->state->m_player);
    return model && model->ball() ? model->ball()->transform.position() : m_claim->hand;
}

// Moves the ball towards the hand of the player who claims it, and his hand towards the ball. Otherwise they would miss
// each other. Returns the ball's offset from its flight. `there` is the flight's position at the moment when he gets
// the ball.
Vector3 BallView::BendToHand(const Vector3& there, float deltaTime) {
    // A block stops the ball where it was last displayed. So the ball must reach the hand one frame before the block.
    constexpr float kFrame = 1.0f / 30;
    m_bend += (1 - m_bend) * LerpFactor(deltaTime, m_claim->seconds - std::min(deltaTime, kFrame));
    const Vector3 hand = ClaimingHandPosition();
    // Doesn't redirect the hands of a player who has just lost the ball.
    if (!m_hands.state || m_hands.state == m_claim->state) m_hands.ball = MoveTowards(hand, there, m_claim->reach);
    const Vector3 meeting = MoveTowards(Lerp(m_claim->hand, hand, m_bend), there, m_claim->reach);
    return (meeting - there) * (m_bend * m_bend * (3 - m_bend) / 2);
}

// Moves the player's hands to the ball, and keeps them on it until the state in which he caught it ends.
void BallView::MoveHandsToBall(float deltaTime) {
    constexpr float kToReach = 0.2f, kToLetGo = 0.2f;  // seconds
    constexpr float kReach = 0.5f;                     // metres
    if (m_claim && m_claim->seconds < kToReach) {
        if (m_hands.state != m_claim->state) {
            const Vector3 ball = m_hands.state ? ClaimingHandPosition() : m_hands.ball;
            m_hands = {m_claim->state, m_claim->isOneHanded, 0, ball};
        }
        m_hands.share += (1 - m_hands.share) * LerpFactor(deltaTime, m_claim->seconds);
    }
    if (!m_hands.state) return;
    const Player& player = m_hands.state->m_player;
    const bool isHolding = _ball.m_owner() == &player;
    const Vector3 place = m_object->transform.position();
    const PlayerModel* const model = ModelOf(&player);
    // The ball may be out of this player's reach, for example if he is about to block a shot, but the shooter still
    // holds the ball. So this player's hands move towards the ball only as far as they can.
    if (model && model->ball() && (isHolding || (m_claim && _ball.m_owner()))) {
        m_hands.ball = MoveTowards(model->ball()->transform.position(), place, isHolding ? kReach : m_claim->reach);
    }
    const bool isReaching = m_claim && m_claim->state == m_hands.state;
    if (!isReaching && !(isHolding && player.m_StateMachine->m_curState() == m_hands.state)) {
        m_hands.share -= deltaTime / kToLetGo;
    }
    PlayerView* const view = _matchView.GetPlayerView(player.index);
    if (m_hands.share <= 0 || !view) {
        m_hands = {};
    } else {
        view->ReachFor(m_hands.ball, m_hands.share, m_hands.isOneHanded);
    }
}

// ---- effects

void BallView::SetEffect(BallState targetState, const std::string& path) {
    if (_stateEffect) ReturnToPool(_stateEffect->goEffect, _stateEffect->strEffect);
    _stateEffect = BallStateEffect{targetState, {}, path};
}

void BallView::UpdateStateEffect() {
    if (!_stateEffect) return;
    if (_stateEffect->goEffect) return _stateEffect->goEffect->transform.set_position(m_object->transform.position());
    if (_stateEffect->targetState != _ball.m_ballState()) return;

    UEffectSelfDestroy* const effect =
        UEffectSelfDestroy::Show(_stateEffect->strEffect, m_object->transform.position());
    if (!effect) return _stateEffect.reset();
    _stateEffect->goEffect = effect->object();
    effect->onFinish = [view = Ref<BallView>(this)](SceneObject& ended) {
        if (view && view->_stateEffect && view->_stateEffect->goEffect.get() == &ended) view->_stateEffect.reset();
    };
}

// ---- events of the engine

void BallView::OnOwnerChanged(Player* prevOwner, Player* curOwner, bool bCatchBall) {
    if (PlayerView* const view = prevOwner ? _matchView.GetPlayerView(prevOwner->index) : nullptr) {
        view->ShowBallOwnerIndicator(false);
    }
    const PlayerModel* const model = ModelOf(curOwner);
    if (!model) return;
    _matchView.GetPlayerView(curOwner->index)->ShowBallOwnerIndicator(true);
    PutInHand(bCatchBall ? model->catchBall() : model->ball());
    m_smoothedPosition.OnTargetChanged();
    m_bend = 0;
    _angleSpeed = 0;
}

void BallView::OnGrab() {
    _angleSpeed = 0;
}

void BallView::OnDrop() {
    BeginFlight();
    if (!m_object || !m_object->parent()) return;
    const Vector3 place = m_object->transform.position();
    m_object->SetParent(nullptr);
    m_object->transform.set_local(place, Quaternion::identity, Vector3::one * kShownSize);
}

void BallView::OnReset() {
    Debug::Log("BallView.Reset");
    OnDrop();
}

void BallView::OnPositioned() {
    if (!_ball.m_shootSolution()) BeginFlight();
}

// The end of a shot doesn't begin a new flight, because AdvanceFlight() continues with the fall.
void BallView::OnShootSolutionAssigned() {
    const bool isAtEnd = m_shootSolution && !_ball.m_shootSolution() && _ball.initPos() == m_shootSolution->m_vFinPos;
    if (!isAtEnd) BeginFlight();
}

void BallView::OnShoot() {
    if (const ShotFlight& flight = _ball.m_shootSolution()) {
        const IM::Vector3& rim = _ball.match.mCurScene->mBasket->m_rim.center;
        Spin(Cross(ToStage(rim - flight.m_vStartPos), Vector3::up), LengthOf(flight->m_vInitVel));
    }
}

void BallView::OnDunk() {
    if (!_ball.m_bGoal) {
        Spin(Cross(-ToStage(_ball.initVel()), Vector3::up), LengthOf(_ball.initVel()));
    } else if (_matchView.m_cam) {
        _matchView.m_cam->Shake();
    }
}

void BallView::OnBlock(Player* blocker) {
    if (!m_object) return;
    const auto& block = *blocker->m_StateMachine->GetState<PlayerState_Block>(PlayerStateType::eBlock);
    const Vector3 place = m_object->transform.position();
    if (!block.BlockAndGrabBall()) m_smoothedPosition.StopAt(place);
    if (!block.m_success) return;
    InputManager::Instance().SetGamepadShake();
    UEffectSelfDestroy::Show(ViewPaths::kBlockHit, place);
}

void BallView::OnPass() {
    _time = 0;
    m_passTarget.reset();
    m_passPlace = ToStage(_ball.position());
    _vertVel = ToFloat(_ball.m_verticalVel);
    _gravity = ToFloat(_ball.m_gravity);
    if (!_ball.m_passer || !_ball.m_catcher) return;
    const Vector3 way =
        GameUtils::HorizonalNormalized(ToStage(_ball.m_catcher->position()), ToStage(_ball.m_passer->position()));
    Spin(Cross(Vector3::up, way), ToFloat(_ball.m_passSpeed) / 2);
}

void BallView::OnHitGround(int32_t bounceCount) {
    constexpr float kSlowest = 1.5f;
    if (_angleSpeed / 2 > kSlowest) _angleSpeed /= 2;
}

void BallView::OnLoseBallStop() {
    _angleSpeed = 0;
    m_smoothedPosition.OnTargetChanged();
}

void BallView::OnLoseBall() {
    Spin(Cross(Vector3::up, Normalized(ToStage(_ball.initVel()))), 2 * LengthOf(_ball.initVel()));
}

void BallView::OnRimCollision(const IM::Vector3& deltaVel) {
    const ShotFlight& flight = _ball.m_shootSolution();
    Spin(Cross(ToStage(deltaVel), Vector3::up), LengthOf(flight ? flight->m_vInitVel : deltaVel) / 2);
}

// Rotates the ball while it rolls along the rim, in proportion to its speed divided by its radius.
void BallView::OnRimCircle(const IM::Vector3& velocity, ShootCurveType type) {
    const float rolling = ToFloat(velocity.magnitude() / _ball.m_ballRadius);
    if (type == ShootCurveType::Circle) {
        Spin(-Cross(ToStage(velocity), Vector3::up), rolling / 2);
    } else {
        Spin(type == ShootCurveType::CentrifugalCircle1 ? -Vector3::up : Vector3::up, rolling / 4);
    }
}

void BallView::OnBackboardCollision(const IM::Vector3& deltaVel) {
    const ShotFlight& flight = _ball.m_shootSolution();
    Spin(Cross(ToStage(deltaVel), Vector3::up), flight ? LengthOf(flight->m_vInitVel) : _angleSpeed);
}

void BallView::OnEnterState(MatchState* lastState, MatchState* state) {
    if (BeginsAnew(state->m_eState)) m_smoothedPosition.Cut();
}

}  // namespace hc
