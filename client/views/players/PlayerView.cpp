/*
 * Shows one player of the match engine on the stage. The constructor loads the clips and creates
 * the child views, and the end of loading adds the shadow and the info display, without which
 * OnLateUpdate() does nothing. From then on the model is moved after the engine's player in each
 * frame, and its bones are corrected for rebounds, dunks and reaching. Events from the player, his
 * state machine and the match's state machine start effects, camera moves and messages, and decide
 * what is visible. While m_isPosing is set, a show controls the model, and the engine's position
 * is ignored until StopPose().
 */
#include "client/views/players/PlayerView.h"

#include <algorithm>
#include <set>

#include "base/Clock.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/Texts.h"
#include "client/hud/tips/MatchTipView.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/session/match/GameMsgSender.h"
#include "client/views/CombineSkin.h"
#include "client/views/MatchView.h"
#include "client/views/ViewPaths.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/ShowMarkers.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamCtrl_SkillAction.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "client/views/effects/UEffectSelfDestroy.h"
#include "client/views/players/AnimationView.h"
#include "client/views/players/PlaneShadow.h"
#include "client/views/players/PlayerAODView.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerViewActionEventHandler.h"
#include "client/views/players/SkillEffectSystem.h"
#include "client/views/players/SkillView.h"
#include "matchcore/actions/DunkState.h"
#include "matchcore/actions/FollowingDunk.h"
#include "matchcore/actions/Rebound.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

namespace {

using Clips = std::vector<std::string>;

// Collects the clips of the player's skills. For a put-back, the names in the skill are first
// translated by PlayerState_FollowingDunk::ClipsFor(), so the clips that it returns are loaded
// instead. Names can occur more than once; LoadClips() removes the repeats.
Clips SkillClips(const Player& player) {
    Clips clips;
    for (const auto& instance : player.m_skillSystem->instances()) {
        for (const SkillAction* action : instance->skill->actions) {
            for (const Name clip : action->clipNames) {
                const bool isPutBack = instance->skill->command() == Command::FollowingDunk;
                for (const Name played : isPutBack ? PlayerState_FollowingDunk::ClipsFor(clip) : std::vector{clip}) {
                    clips.push_back(played.text());
                }
            }
        }
    }
    return clips;
}

Clips StateClips(const Player& player) {
    Clips clips;
    for (int type = 0; type < static_cast<int>(PlayerStateType::eMax); ++type) {
        const PlayerState* const state = player.m_StateMachine->GetState(static_cast<PlayerStateType>(type));
        // Not every type has a state in this player's state machine.
        if (!state) continue;
        for (const auto& [kind, clip] : state->m_mapAnimType) clips.push_back(clip.text());
    }
    return clips;
}

// Collects the clips for the shows before, during and after a match. The loop adds 15 names, from
// "endshow1" to "AwayopeningPos3". The clips of the opening and goal shows are only added if the
// match has these shows, so that no others are loaded in vain.
Clips ShowClips(const MatchView& matchView) {
    Clips clips = {"Winpos1", "Winpos2", "drawshow"};
    for (int i = 1; i <= 3; ++i) {
        for (const char* kind : {"endshow", "loseshow", "Losepos", "posTeam", "AwayopeningPos"}) {
            clips.push_back(kind + std::to_string(i));
        }
    }
    Clips opening, goal;
    if (matchView.EnableOpeningShow()) matchView.GetOpeningShowAnims(opening);
    if (matchView.EnableGoalShow()) matchView.GetGShowAnims(goal);
    clips.insert(clips.end(), opening.begin(), opening.end());
    clips.insert(clips.end(), goal.begin(), goal.end());
    return clips;
}

}  // namespace

PlayerView::PlayerView(Player& player, MatchView& matchView, std::shared_ptr<PlayerModel> playerModel)
    : ViewBase(ViewType::Count)
    , model(std::move(playerModel))
    , _player(player)
    , _matchView(matchView)
    , m_footing(player)
    , m_posture(*this) {
    Debug::LogFormat("PlayerView.ctor, {0}", player);
    // Without data for the shape, or without a body, the view stays empty: it has no clips,
    // effects or child views. This is why the other methods test sceneObject(), animView() and
    // m_effects before they use them.
    if (!player.match->tables->shapes.configs.Contains(static_cast<uint32_t>(player.m_shapeID))) {
        Debug::LogErrorFormat("No role shape data found for player: {0}", player.m_shapeID);
        return;
    }
    SceneObject* const body = sceneObject();
    if (!body) return;

    body->GetOrAdd<PlayerViewActionEventHandler>();
    m_effects = std::make_unique<SkillEffectSystem>(*this);
    LoadClips();
    // Merges the model's meshes here, because players are created one per frame. If this waited until the end of
    // loading, all players would be merged in the same frame.
    GameUtils::CombineSkin(body);
    SetChild(ViewType::Animation, std::make_unique<AnimationView>(*player.animMgr, *this));
    if (matchView.EnableAODView()) SetChild(ViewType::AOD, std::make_unique<PlayerAODView>(*player.m_AOD, *this));
    SetChild(ViewType::Skill, std::make_unique<SkillView>(*player.m_skillSystem, *this));
}

PlayerView::~PlayerView() = default;

std::string PlayerView::name() const {
    return Format("PlayerView({0})", _player);
}

AnimationView* PlayerView::animView() const {
    return GetChild<AnimationView>(ViewType::Animation);
}

// Returns nullptr if the body couldn't be loaded, and again after OnDestroy() has released the
// model.
SceneObject* PlayerView::sceneObject() const {
    return model ? model->sceneObject() : nullptr;
}

Transform* PlayerView::transform() const {
    SceneObject* const body = sceneObject();
    return body ? &body->transform : nullptr;
}

bool PlayerView::isMainRole() const {
    return &_player == _matchView.mainRole();
}

// ---- life cycle

void PlayerView::LoadClips() {
    // Holds the names that have already been requested. It starts with the empty name, so that
    // states without a clip don't ask for one. If a skill and a state both use "stand", only the
    // first group requests it.
    std::set<std::string> asked = {""};
    const auto load = [&](Clips clips, const char* complaint) {
        std::erase_if(clips, [&](const std::string& clip) { return !asked.insert(clip).second; });
        const bool isLoaded = model->CreateAnimation(clips, _player.animMgr.get());
        if (!isLoaded) Debug::LogError(complaint);
        return isLoaded;
    };
    // The groups are loaded in this order, and the first failure ends the loading, because the
    // others would fail for the same reason: there is no body, or its type is unknown.
    if (!load(SkillClips(_player), "load skill animation clips failed.") ||
        !load(StateClips(_player), "load base animation clips failed.") ||
        !load(ShowClips(_matchView), "load misc animation clips failed.")) {
        return;
    }
    if (_player.m_goalPos.empty()) {
        Debug::LogWarningFormat("the Player has't any Goal_Pos config! The id of Shape is:{0}.,check it please!",
                                _player.m_shapeID);
    }
    load(_player.m_goalPos, "load rolebase goal pose clips failed.,check it please!");
}

// Each listener added here must be removed in UnregisterListeners(), or its source would go on
// calling a view that no longer exists.
void PlayerView::RegisterListeners() {
    _player.AddListener(this, 0);
    _player.eventHandler->AddListener(this, 0);
    _player.m_StateMachine->AddListener(this, 0);
    _player.match->m_stateMachine->AddListener(this, 0);
}

void PlayerView::UnregisterListeners() {
    _player.match->m_stateMachine->RemoveListener(this);
    _player.m_StateMachine->RemoveListener(this);
    _player.eventHandler->RemoveListener(this);
    _player.RemoveListener(this);
}

void PlayerView::OnLoadingCompleteImpl() {
    SceneObject* const body = sceneObject();
    // The info display is created at the end of this method, so its presence shows that the work
    // has been done. A second call must not add another shadow.
    if (!body || _infoVisualizer) return;

    body->SetParent(nullptr);
    GameUtils::SetLayerRecursive(body, Layer("Player"));
    const bool wasPrepared = _matchView.modelPool.contains(_player.index);
    // A prepared model still has its size from the loading screen. An actScale of 0.66 there
    // becomes 0.66 / 0.6 = 1.1 in the match.
    if (wasPrepared) body->transform.set_localScale(model->actScale / PlayerModel::kPreviewScale);
    // Moves the model to the player at once, so that he doesn't glide there from the loading
    // screen.
    ImmSync();

    model->SetPlaneShadow(_matchView.shadowDirection());
    if (_matchView.m_shadowEffect && model->root()) {
        _shadow = Instantiate(*_matchView.m_shadowEffect, model->root());
        // The shadow's XML template lies on the floor, but the z axis of the root bone points up.
        _shadow->transform.set_localRotation(Quaternion::Euler(90, 0, 0) * _shadow->transform.localRotation());
        // Lifts the shadow slightly along the root's z axis, because two surfaces at the same
        // height flicker.
        _shadow->transform.set_localPosition({0, 0, 0.02f});
    }

    _infoVisualizer = std::make_unique<PlayerInfoVisualizer>(_player, *this);
    _infoVisualizer->SetActive(body->activeInHierarchy());
    _infoVisualizer->ShowStaminaBar(isMainRole());
    _infoVisualizer->ShowStrengthBar(isMainRole());
}

void PlayerView::OnEnable() {
    // While the match is loading, the model isn't ready to be placed. OnLoadingCompleteImpl() does
    // that later.
    if (ClientStatus::Instance().curClientState == ClientState::gameLoading) return;
    const MatchStateType state = _player.match->curState();
    const bool isShown = state != MatchStateType::eNone && state != MatchStateType::eShowRule;
    Debug::LogFormat("PlayerView.OnEnable, {0} player {1}", isShown ? "show" : "hide", _player);
    SetVisible(isShown);
    GreyIfRival();
    // Comes after SetVisible(), because ImmSync() only shows a model whose body is active. It also
    // decides anew whether the player has to be faded out.
    ImmSync();
    if (isMainRole()) ShowIndicator(GlobalConst::YELLOW, true);
}

// Gives the pooled objects on the body back to their pools before the body is destroyed.
void PlayerView::OnDestroy() {
    if (m_effects) m_effects->ClearAll();
    ReturnMarkersToPool();
    // The member is emptied before Destroy() is called, so that nothing can reach the display
    // through this view while it is being destroyed.
    if (_infoVisualizer) std::exchange(_infoVisualizer, nullptr)->Destroy();
    if (SceneObject* const body = sceneObject()) body->Destroy();
    // Must come last, because sceneObject() needs the model to find the body.
    model.reset();
}

void PlayerView::SetVisible(bool isVisible) {
    SceneObject* const body = sceneObject();
    if (!body) return;
    body->SetActive(isVisible);
    // A player who is faded out stays invisible even if his body becomes active.
    model->Show(isVisible && !m_isFadedOut);
    if (_infoVisualizer) _infoVisualizer->SetActive(isVisible);
}

// Without a main role there are no rivals, so nothing changes. A rival who is the star keeps his
// colours, but his info display still marks him as a rival.
void PlayerView::GreyIfRival() {
    if (!sceneObject() || !_matchView.mainRole()) return;
    const bool isRival = !_matchView.IsOnMyTeam(&_player);
    model->EnableGrey(isRival && m_star != &_player);
    if (_infoVisualizer) _infoVisualizer->ShowAsRival(isRival);
}

// ---- updates in each frame

void PlayerView::OnUpdate(float deltaTime) {
    if (!sceneObject()) return;
    if (_infoVisualizer) _infoVisualizer->Update();
    if (m_effects) m_effects->ViewUpdate(deltaTime);
    UpdateTired();
    UpdateIndicatorColor();
    const ClipPlayer* const clips = model->animation();
    // No clip is playing any more, so the last one has ended. In a show the next pose follows,
    // otherwise an idle clip. Both methods use the model's animation unchecked and rely on this
    // test.
    if (clips && !clips->isPlaying()) m_isPosing ? PlayNextPose() : PlayIdleClip();
}

// Plays a clip while the engine plays none: a scorer continues to celebrate, all others stand.
void PlayerView::PlayIdleClip() {
    const std::vector<std::string>& poses = _player.m_goalPos;
    const std::string clip = m_star == &_player && !poses.empty() ? poses.back() : "stand";
    // Clips are optional, so one that hasn't been loaded is skipped, and the model then keeps its
    // last posture.
    AnimationView* const clips = model->animation()->HasClip(clip) ? animView() : nullptr;
    if (clips) clips->CrossFade(Name(), Name(clip), CoreConst::CROSS_FADE_LENGTH);
}

void PlayerView::OnLateUpdate(float deltaTime) {
    if (!_infoVisualizer || !model->root()) return;  // the model has no position until loading is complete
    // The order matters. Follow() sets the root anew in each frame, and AdjustDunkHeight() then
    // adds its offset. The other way round, the offset would be lost. The posture is corrected
    // last, when the body has its final height.
    if (!m_isPosing) {
        Follow(deltaTime);
        ScaleReboundJump();
        AdjustDunkHeight(deltaTime);
        m_posture.Correct(deltaTime);
    }
    UpdateMarkers(deltaTime);
}

void PlayerView::Follow(float deltaTime) {
    Transform& root = model->root()->transform;
    // The engine supplies the movement of the root within the clip. The root's scale isn't part of
    // that and is kept.
    root.set_local(ToStage(_player.rootLocalPos), ToStage(_player.rootLocalRotation), root.localScale());

    m_footing.Follow(*transform(), WayToFace(), deltaTime);
    // If the engine has moved the player directly to another position, he fades in there.
    if (m_footing.IsTooFarBehind(*transform())) {
        // Hides the model at once, before it is moved, so that nobody sees it jump.
        model->Show(false);
        m_footing.SnapToPlayer(*transform());
    }
    if (AnimationView* const clips = animView(); clips && clips->animation()) {
        clips->ShowStance(isGuarding());
        ReplaceRun(*clips);
    }
}

// Both the stance and the direction in WayToFace() depend on this, so a guarding model turns to
// his opponent exactly when he takes up the stance.
bool PlayerView::isGuarding() const {
    return isStanding() && _player.m_StateMachine->IsIn(PlayerStateType::eDefense);
}

// Swaps the engine's running clip for another one when it doesn't suit what the model is doing.
// Suppose the engine runs while the model stands: "stand" is faded in once and then left alone,
// since it is already playing. When the replacement is no longer needed, InPlaceOfRun() returns an
// empty name and the engine's clip is resumed.
void PlayerView::ReplaceRun(AnimationView& clips) {
    const auto isPlaying = [&](Name clip) {
        const ClipState* const state = clips.animation()->Find(clip.text());
        return state && state->isPlaying();
    };
    const PlayerState* const state = _player.m_StateMachine->m_curState();
    const Name engines = state ? state->m_curAction : Name();
    const Name before = std::exchange(m_inPlaceOfRun, InPlaceOfRun(engines.text()));
    if (!m_inPlaceOfRun.empty()) {
        // Without this test the clip would be faded in again in each frame.
        if (!isPlaying(m_inPlaceOfRun)) clips.CrossFade({}, m_inPlaceOfRun, CoreConst::CROSS_FADE_LENGTH);
    } else if (before != engines && isPlaying(before)) {
        clips.Resume();
    }
}

Name PlayerView::InPlaceOfRun(const std::string& clip) const {
    // Returns an empty name if the engine's own clip should be shown, which is the case in all
    // states but running and rushing.
    const PlayerStateMachine& states = *_player.m_StateMachine;
    if (!states.IsIn(PlayerStateType::eRun) && !states.IsIn(PlayerStateType::eRush)) return {};
    if (isStanding()) {
        // The model isn't moving, so a running clip would make him run on the spot. The hand that
        // holds the ball selects the clip, so that the ball doesn't change sides.
        const PlayerHandWithBall hand = _player.m_eHandWithBall;
        return Name(hand == PlayerHandWithBall::eLeft    ? "standWithBallL"
                    : hand == PlayerHandWithBall::eRight ? "standWithBallR"
                    : m_footing.hasStopped()             ? "stand"
                                                         : "defenseStand");
    }
    // A player who dives can take the ball from a dribbling one. The engine still plays the dribbling clip of the
    // player who has lost the ball, so the same clip without a ball is shown instead.
    constexpr std::string_view kDribble = "WithBallR";  // part of the clip's name; the last letter can also be L
    // Searches for "WithBall" without the letter of the hand, then cuts out all 9 characters. From
    // "runWithBallL" the first 3 characters are kept, and the text from position 12 on is empty,
    // which gives "run".
    const size_t dribble = clip.find(kDribble.substr(0, kDribble.size() - 1));
    if (_player.m_bWithBall() || dribble == clip.npos) return {};
    return Name(clip.substr(0, dribble) + clip.substr(dribble + kDribble.size()));
}

// Returns the direction that the model should face. A defender whose model stands still faces the displayed position of
// his opponent. In the engine he may slide to and fro, so his direction there changes with each simulation step. A
// scorer faces the camera while he celebrates.
Vector3 PlayerView::WayToFace() const {
    if (m_star == &_player && _player.m_StateMachine->IsIn(PlayerStateType::eNone)) return -Vector3::forward;
    const Player* const man = isGuarding() ? _player.m_defenseTarget : nullptr;
    const PlayerView* const shown = man ? _matchView.GetPlayerView(man->index) : nullptr;
    // The engine's direction is also used if there is no opponent, or if he has no model on the
    // stage.
    if (!shown || !shown->transform()) return ToStage(_player.forward());
    // The result isn't normalised: its length is the distance between the two models.
    return shown->transform()->position() - transform()->position();
}

// Scales the jump of the rebound clip, which has a fixed height, to the height that the engine has chosen.
void PlayerView::ScaleReboundJump() {
    const auto* const rebound = dynamic_cast<const PlayerState_Rebound*>(_player.m_StateMachine->m_curState());
    // pelvisInitPos was stored by PreEnterState() before the jump began. If the pelvis was then at
    // 1.0 and the clip has raised it to 1.6, a scale of 1.5 puts it at 1.0 + 0.6 * 1.5 = 1.9. Only
    // the height changes.
    if (!rebound || rebound->heiScale == IM::Number::one || !model->pelvis()) return;
    Transform& pelvis = model->pelvis()->transform;
    Vector3 place = pelvis.position();
    place.y = pelvisInitPos.y + (place.y - pelvisInitPos.y) * ToFloat(rebound->heiScale);
    pelvis.set_position(place);
}

// Raises or lowers a dunking player, so that tall and small ones reach the same rim.
void PlayerView::AdjustDunkHeight(float deltaTime) {
    auto* const dunk = dynamic_cast<IStateDunk*>(_player.m_StateMachine->m_curState());
    // The height is corrected only in the air and only once the dunk has a time for it, so the
    // feet stay on the floor before the jump.
    if (!dunk || _player.m_bOnGround || !dunk->m_readyDownTime() || !model->pelvis()) return;

    dunk->m_costEasingTime += deltaTime;
    const float easingTime = ToFloat(dunk->m_easingTime());
    // Lets the correction grow evenly from 0 to 1 instead of appearing in one frame. A time of 0
    // would mean a division by zero, so the full correction applies immediately.
    const float share = easingTime > 0 ? std::min(dunk->m_costEasingTime / easingTime, 1.0f) : 1;
    Transform& root = model->root()->transform;
    const float height = model->pelvis()->transform.position().y - root.position().y;
    // A player with a scale of 1.1, whose pelvis is 1.5 above the root, is lowered by 0.1 * 1.5 =
    // 0.15 at full share, and by 0.075 halfway. A scale of 0.9 raises him by the same amounts. The
    // offset doesn't add up over the frames, because Follow() resets the root.
    root.set_position(root.position() + Vector3::up * ((1 - ToFloat(_player.scale().y)) * height * share));
}

void PlayerView::ReachFor(const Vector3& ball, float share, bool isOneHanded) {
    if (!sceneObject() || m_isPosing) return;
    m_posture.ReachFor(ball, share, isOneHanded);
    PlaceCrown();  // again, because he may have bent down
}

// Puts the model where the engine's player is, without the gradual approach of Follow(). Used
// after loading, when the view is enabled again and when a pose ends. Does nothing during a pose,
// which has its own place.
void PlayerView::ImmSync() {
    if (!sceneObject() || m_isPosing) return;
    if (SceneObject* const root = model->root()) {
        root->transform.set_localPosition(ToStage(_player.rootLocalPos));
        root->transform.set_localRotation(ToStage(_player.rootLocalRotation));
    }
    m_footing.SnapToPlayer(*transform());
    // A player who crowds the star is hidden immediately here instead of being faded out.
    m_isFadedOut = CrowdsStar();
    if (sceneObject()->activeSelf()) model->Show(!m_isFadedOut);
}

// ---- shows

void PlayerView::PlayPose(const UResultPose& pose) {
    Debug::LogFormat("PlayerView.PlayPose {0} {1}", _player, pose.pose);
    SceneObject* const body = sceneObject();
    if (!body) return Debug::LogError("PlayPose error");

    // Set first, so that from now on OnLateUpdate() no longer moves the model back to the engine's
    // player.
    m_isPosing = true;
    m_isFadedOut = false;
    body->SetActive(true);
    model->Show(true);
    body->transform.set_position(pose.transform().position());
    body->transform.set_rotation(pose.transform().rotation());
    if (_poseBall) _poseBall->DestroyNow();
    if (pose.withBall) PutPoseBallInHand();

    ClipPlayer& clips = *model->animation();
    // Ends the clips that are playing and the fades between them, so that the pose starts without
    // a trace of the match. The posture is reset for the same reason: its corrections belonged to
    // the old clip.
    clips.Stop();
    clips.Cut();
    m_posture.Reset();
    if (clips.PlayFromStart(pose.pose)) clips.Find(pose.pose)->speed = 1;
    // Kept until the next pose is played, because OnUpdate() calls PlayNextPose() only when this
    // clip has ended.
    m_nextPose = pose.next;
}

void PlayerView::PlayNextPose() {
    ClipPlayer& clips = *model->animation();
    // m_nextPose isn't cleared, so if this clip also ends, it is started again. If the clip isn't
    // loaded, nothing happens.
    if (clips.HasClip(m_nextPose) && clips.CrossFade(m_nextPose)) clips.Find(m_nextPose)->speed = 1;
}

void PlayerView::PutPoseBallInHand() {
    const SceneObject* const original = ResourceLoadManager::Instance().LoadPrefab(ViewPaths::kBall);
    if (!original || !model->ball()) return;
    _poseBall = Instantiate(*original, model->ball());
    _poseBall->transform.set_localPosition({0, 0, 0.1f});
    // The ball's own shadow is hidden, because it gets a plane shadow with the same light
    // direction as the players.
    if (SceneObject* const patch = _poseBall->Find("Shadow")) patch->SetActive(false);
    PlaneShadow::AddTo(*_poseBall, _matchView.shadowDirection());
}

// Ends the pose: moves the model to the engine's player immediately, and plays that player's current clip again.
void PlayerView::StopPose() {
    Debug::LogFormat("PlayerView.StopPose {0}", _player);
    if (_poseBall) _poseBall->DestroyNow();
    // m_isPosing must be false before ImmSync(), which does nothing during a pose. If there was no
    // pose, the method ends here, so it can be called whenever a phase ends.
    if (!std::exchange(m_isPosing, false) || !sceneObject()) return;
    if (ClipPlayer* const clips = model->animation()) {
        clips->Stop();
        clips->Cut();
    }
    ImmSync();
    // The clips were stopped above, so without this the model would have no clip of the engine
    // until the next one starts.
    if (AnimationView* const clips = animView()) clips->Resume();
}

// ---- events of the player

void PlayerView::OnScaled() {
    if (Transform* const body = transform()) body->set_localScale(ToStage(_player.scale()));
}

void PlayerView::OnGrabBall(UBasketball* ball, bool bCatch) {
    if (sceneObject()) model->SetGetBallHightLight();
}

void PlayerView::OnInsufficientStamina() {
    // Only the main role is told about his stamina. The text appears one unit above the position
    // of his model.
    if (!sceneObject() || !isMainRole()) return;
    _matchView.tipView()->ShowTips(transform()->position() + Vector3::up,
                                   CommonFunction::GetConstString("MATCH_TIPS_NOT_ENOUGH_STAMINA"),
                                   GlobalConst::MATCH_TIP_COLOR_RED, true);
}

void PlayerView::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (!sceneObject()) return;
    switch (animEvent) {
        case AnimEvent::eHitGround:
            UEffectSelfDestroy::Show(ViewPaths::kLanding, ToStage(_player.position()));
            break;
        case AnimEvent::eLeaveGround:
            OnLeaveGround();
            break;
        case AnimEvent::eRunSwitchHand:
            // The event brings the name of the clip for the other hand. Without a name there is
            // nothing to fade to.
            if (const auto* const clip = std::get_if<std::string>(&context)) {
                if (AnimationView* const clips = animView()) {
                    clips->CrossFade(Name(), Name(*clip), CoreConst::CROSS_FADE_LENGTH);
                }
            }
            break;
        case AnimEvent::eRequireAlleyoop:
            RemoveSpeechBubble();
            break;
        default:
            break;
    }
}

void PlayerView::OnLeaveGround() {
    const PlayerStateMachine& states = *_player.m_StateMachine;
    // The take-off effect appears only for blocks, at the engine's position, like the landing
    // effect.
    if (states.IsIn(PlayerStateType::eBlock))
        UEffectSelfDestroy::Show(ViewPaths::kTakeOff, ToStage(_player.position()));
    if (!states.IsIn(PlayerStateType::eDunk) || !_matchView.m_cam) return;

    const SkillInstance* const skill = states.GetState<PlayerState_Skill>(PlayerStateType::eDunk)->m_curExecSkill;
    // Only ordinary dunks get this zoom; other subtypes are left alone.
    if (!skill || skill->skill->subtype != SkillSubType::NORMAL) return;
    Vector3 underRim = ToStage(_player.match->mCurScene->mBasket->m_vShootTarget());
    // Aims halfway between the floor and the rim: a target at height 3 gives 1.5.
    underRim.y /= 2;
    _matchView.m_cam->set_star(&_player);
    _matchView.m_cam->m_Zoom->SetZoom(underRim, ZoomType::eMatch);
}

// ---- the player's states

void PlayerView::PreEnterState(PlayerState* lastState, PlayerState* state) {
    if (state->m_eState != PlayerStateType::eRebound || !sceneObject() || !model->pelvis()) return;
    // The height must be stored before the rebound starts, because afterwards the clip moves the
    // pelvis and ScaleReboundJump() could no longer tell the jump from the standing height.
    pelvisInitPos = model->pelvis()->transform.position();
}

void PlayerView::OnEnterState(PlayerState* lastState, PlayerState* state) {
    if (const auto* const skill = dynamic_cast<const PlayerState_Skill*>(state)) OnEnterSkill(*skill);
}

void PlayerView::OnEnterSkill(const PlayerState_Skill& state) {
    const SkillInstance* const skill = state.m_curExecSkill;
    if (!skill || !enabled()) return;

    const SkillAction* const action = skill->curAction();
    const bool hasCamera = action && !action->camera_animation.empty() && _matchView.m_cam;
    // The camera plays a skill's animation only for the player's own team, and not while
    // MainPlayer is still joining a running match.
    if (hasCamera && _matchView.IsOnMyTeam(&_player) && !MainPlayer::Instance().inPvpJoining) {
        UCamCtrl_SkillAction::Play(_player, action->camera_animation, *_matchView.m_cam);
    }
    const uint32_t actionType = skill->skill->action_type;
    // Restricted to the main role, because otherwise this client would also send messages in the
    // name of the other players.
    if (actionType != 0 && state.EnableSendShortMsg() && isMainRole()) SendShortMessages(actionType);
}

void PlayerView::SendShortMessages(uint32_t actionType) {
    const RoleBaseData* const role =
        _player.isNPCDataSource() ? nullptr : _player.match->tables->roles.GetConfigData(_player.m_id());
    if (!role) return;
    const std::vector<MatchMsg>& messages = ConfigManager::GetConfig<MatchMsgConfig>()->matchMsgs;
    // Of the messages listed for the role, those that belong to this kind of action are sent. Ids
    // without a matching row are skipped.
    for (const uint32_t id : role->match_msg_ids) {
        const auto message = std::ranges::find_if(messages, [&](const MatchMsg& row) {
            return row.id == id && static_cast<uint32_t>(row.action_type) == actionType;
        });
        if (message == messages.end()) continue;
        // While the player holds "Call", he calls again more than once a second.
        const double now = Clock::Seconds();
        // emplace() leaves an existing time unchanged, so last->second is the time of the previous
        // message with this id. With a cd of 3, a message sent at 10.0 blocks one at 12.5, but not
        // one at 13.0. Blocked attempts don't renew the time, so a held key still sends one
        // regularly.
        const auto [last, isFirst] = m_sentAt.emplace(id, now);
        if (!isFirst && now - last->second < message->cd) continue;
        last->second = now;
        GameMsgSender::SendGameShortMsg(_player, id, static_cast<uint32_t>(message->recvType));
    }
}

// ---- the match's phases

void PlayerView::OnEnterState(MatchState* lastState, MatchState* state) {
    // If the match has already moved on to another state during this notification, the call is out
    // of date and must not change what is visible.
    if (state != _player.match->m_stateMachine->m_curState || !sceneObject()) return;
    switch (state->m_eState) {
        case MatchStateType::eOpening:
        case MatchStateType::eOverTime:
            Show();
            // The opening and overtime start without a star and without grey rivals. GreyIfRival()
            // restores the grey when one of the phases below begins.
            m_star = nullptr;
            model->EnableGrey(false);
            HideMarkers();
            break;
        case MatchStateType::eOver:
            HideMarkers();
            break;
        case MatchStateType::eShowRule:
            Hide();
            break;
        // The markers are set in each phase that can come before play, because not every mode has a close-up.
        case MatchStateType::ePlayerCloseUp:
        case MatchStateType::eFreeThrowStart:
        case MatchStateType::eTipOff:
        case MatchStateType::eBegin:
        case MatchStateType::ePlaying:
            // These steps can be repeated in each phase without harm. The player is shown first,
            // since eShowRule may have hidden him.
            Show();
            GreyIfRival();
            if (isMainRole()) ShowIndicator(GlobalConst::YELLOW, true);
            break;
        // MatchStateViewGoalSpecial hides the markers during the goal show, and shows them again afterwards.
        case MatchStateType::eGoalSpecial:
            break;
        default:
            if (_infoVisualizer) _infoVisualizer->SetActive(true);
    }
}

void PlayerView::OnExitState(MatchState* state) {
    using enum MatchStateType;
    const MatchStateType type = state->m_eState;
    // These phases can contain poses, so the model returns to the engine's player when they end.
    // Without a pose, StopPose() leaves the model as it is.
    if (type == eOpening || type == eGoalSpecial || type == eOver || type == eOverTime) StopPose();
}

}  // namespace hc
