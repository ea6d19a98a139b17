/*
 * Ties one running match to what the player sees and hears of it. StartLoading() creates the scene
 * view and opens the loading screen; OnLoadingCompleteImpl() then adds the clock view, name
 * plates, music and cameras. From there the match's state machine drives the work through
 * OnEnterState() and OnExitState(), while OnUpdate() copies the scores to the HUD and updates the
 * view of the current phase. HUD, controls and cameras can be absent for long stretches, so
 * methods test them before use. OnDestroy() gives pooled objects back and cuts the links that the
 * camera holds to the match.
 */
#include "client/views/MatchView.h"

#include <algorithm>

#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/hud/MatchSoundView.h"
#include "client/hud/boards/ScoreBoard_new.h"
#include "client/hud/boards/TimerBoard.h"
#include "client/hud/boards/UIMatchStorm.h"
#include "client/hud/input/InputReader.h"
#include "client/hud/input/UController.h"
#include "client/hud/input/UIJoystick.h"
#include "client/hud/loading/UIMatchLoading.h"
#include "client/hud/states/MatchStateViews.h"
#include "client/hud/tips/MatchTipView.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "client/views/ViewPaths.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamCtrl_FollowPath.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "client/views/court/BasketView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/NamePlates.h"
#include "client/views/players/PlayerInfoVisualizer.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "client/views/readouts/AssistTipView.h"
#include "client/views/readouts/GameTimeView.h"
#include "client/views/readouts/StatisticsView.h"
#include "matchcore/config/BGMConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/SceneInfoConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/render/Camera.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

using core::LeagueType;
using core::MatchType;

// Serves as the key for preloading, for taking the controls from the pool and for releasing them,
// so the three places must agree on it.
constexpr const char* kController = "Prefab/GUI/UIController";

// Refers to the view that Current() returns. The constructor of a MatchView sets it, and
// OnDestroy() clears it if it still points to that view.
struct ShownMatch : Singleton<ShownMatch> {
    Ref<MatchView> view;
};

template <class T>
bool IsOneOf(T value, std::initializer_list<T> values) {
    return std::ranges::find(values, value) != values.end();
}

// Governs the HUD and the optional tips together. The controls follow a switch of their own,
// GIS_RECORD_VEDIO_HIDE_ALL, which CreateGUI() reads.
bool IsHudHidden() {
    return GlobalConst::GIS_RECORD_VEDIO_HIDE_PART();
}

// LT_REGULAR and LT_QUALIFYING get the "PVPMatch" list and other leagues the "PVEMatch" list, so
// LT_CAREER gets the latter. StartLoading() and ChooseTracks() both ask here, so the tracks read
// ahead are the ones considered for playing. The result can be null.
const std::vector<BGMData>* MusicOf(LeagueType league) {
    const bool isAgainstPeople = IsOneOf(league, {LeagueType::LT_REGULAR, LeagueType::LT_QUALIFYING});
    return ConfigManager::GetConfig<BGMConfig>()->GetBGMData(isAgainstPeople ? "PVPMatch" : "PVEMatch");
}

// Returns the league's tracks from the music table. If those can't be played, returns the court's own tracks.
std::vector<std::string> ChooseTracks(LeagueType league, const core::Scene& scene) {
    const auto* const rows = MusicOf(league);
    std::vector<std::string> tracks;
    // Only the first track is probed, and it decides for the whole table: with rows A and B, a
    // missing clip for A rejects B as well.
    if (rows && !rows->empty() && AudioManager::Instance().GetClip(rows->front().Path)) {
        for (const BGMData& row : *rows) tracks.push_back(row.Path);
    } else if (scene.bgSound) {
        for (const std::string& name : scene.bgSound->trackSrc) {
            // Court tracks may be named with or without their folder: "Street" becomes
            // "Bg/Street", while "Bg/Street" stays as it is. The test accepts "Bg" anywhere in the
            // name and is case-sensitive.
            tracks.push_back(name.find("Bg") == name.npos ? "Bg/" + name : name);
        }
    }
    // Is empty if the music table is unusable and the court has no bgSound either.
    return tracks;
}

}  // namespace

// Makes this view the current one before loading starts, because the callback in StartLoading()
// compares itself with Current(). The state views and both tip views exist from here on; the
// scene, HUD and cameras come later.
MatchView::MatchView(GameMatch& match)
    : ViewBase(ViewType::Count), _match(match), matchStateView(MakeMatchStateViews()) {
    ShownMatch::Instance().view = this;
    for (const auto& view : matchStateView) view->set_matchView(this);
    SetChild(ViewType::Tip, std::make_unique<MatchTipView>(*this));
    SetChild(ViewType::AssistTip, std::make_unique<AssistTipView>(*this));
    assistTipLevel = match.tables->common.GetUInt("gAssistTipLevel");
}

// Routines such as ZoomOnMainRole() use this object after they resume, so they must not outlive
// it. After OnDestroy() the list is already empty.
MatchView::~MatchView() {
    for (RoutineHandle& routine : m_routines) routine.Stop();
}

// Asks for an existing ShownMatch rather than creating one, so the result is null before the first
// match view and after the current one has been destroyed.
MatchView* MatchView::Current() {
    const ShownMatch* const shown = ShownMatch::Existing();
    return shown ? shown->view.get() : nullptr;
}

// ---- the match, its players and child views

Player* MatchView::mainRole() const {
    // Looks the player up by account at each call instead of storing him, so a change of main role
    // takes effect at once. The result can be null.
    return _match.GetMainRole(MainPlayer::Instance().AccountID());
}

SceneView* MatchView::sceneView() const {
    return GetChild<SceneView>(ViewType::Scene);
}

// The constructor creates this child, which is why EnterState() uses the result without a test.
MatchTipView* MatchView::tipView() const {
    return GetChild<MatchTipView>(ViewType::Tip);
}

AssistTipView* MatchView::assistTipView() const {
    return GetChild<AssistTipView>(ViewType::AssistTip);
}

PlayerView* MatchView::GetPlayerView(int index) const {
    // Player views take consecutive slots from Player0. The range check keeps an index such as -1
    // or MAX_PLAYERS from reaching the slot of another kind of view.
    return index >= 0 && index < GameMatch::MAX_PLAYERS ? GetChild<PlayerView>(ViewType::Player0 + index) : nullptr;
}

// Returns null for a phase that has no view of its own, which callers treat as nothing to do.
IMatchStateView* MatchView::GetStateView(MatchStateType state) const {
    const auto found = std::ranges::find(matchStateView, state, &IMatchStateView::state);
    return found == matchStateView.end() ? nullptr : found->get();
}

// Compares the teams first and then searches my team's members, so a player listed there counts
// even if his m_team differs. The local player counts as his own teammate. Without a local player
// the answer is false.
bool MatchView::IsOnMyTeam(const Player* player) const {
    const Player* const me = mainRole();
    return me && player && (player->m_team == me->m_team || std::ranges::count(*me->m_team, player) > 0);
}

// Tests the object rather than the screen, because the plain pointer `screen` may still hold an
// old address once the object is gone.
IMatchUI* MatchView::Hud::get() const {
    return object ? screen : nullptr;
}

// Throws instead of returning null, so code that can run without a HUD has to test m_uiMatch
// first.
IMatchUI* MatchView::Hud::operator->() const {
    if (!object) throw MissingError("The match has no HUD.");
    return screen;
}

// A HUD of the type UIMatchStorm yields null just as a missing HUD does, so callers must test the
// result.
UIMatchMessageBlob* MatchView::messageBlobs(bool isHome) const {
    if (!m_uiMatch || dynamic_cast<UIMatchStorm*>(m_uiMatch.get())) return nullptr;
    return isHome ? m_uiMatch->m_msgHomeBlobs() : m_uiMatch->m_msgAwayBlobs();
}

// Falls back to a default Vector4 and logs an error if the scene table has no row for the match's
// scene.
Vector4 MatchView::shadowDirection() const {
    const uint32_t id = _match.config().sceneId();
    const SceneData* const scene = ConfigManager::GetConfig<SceneInfoConfig>()->GetSceneByID(id);
    if (!scene) {
        Debug::LogErrorFormat("找不到SceneInfo表 ID: {0}", id);
        return {};
    }
    const auto [x, y, z, w] = scene->shadowDir;
    return {x, y, z, w};
}

// ---- optional features

bool MatchView::EnableCheckBallTip() const {
    return !IsHudHidden();
}

bool MatchView::EnablePlayerTips() const {
    return !IsHudHidden();
}

bool MatchView::EnableAssistTips() const {
    return !IsHudHidden();
}

bool MatchView::EnableHoldShootTip() const {
    return !IsHudHidden();
}

bool MatchView::EnableEventTip() const {
    return !IsHudHidden();
}

// Depends on the match type too: with the HUD shown, MT_NORMAL and MT_1V1PLUS give true and other
// types false.
bool MatchView::EnableMatchAchievement() const {
    return !IsHudHidden() && IsOneOf(_match.matchType(), {MatchType::MT_NORMAL, MatchType::MT_1V1PLUS});
}

// ---- loading

void MatchView::StartLoading() {
    // Decodes the music on another thread, because that takes longer than a frame should.
    if (const auto* const music = MusicOf(_match.leagueType())) {
        // The results stay in m_musicAhead until StartMusic() has started the player, and are
        // dropped there.
        for (const BGMData& track : *music) m_musicAhead.push_back(AudioManager::Instance().ReadAhead(track.Path));
    }
    // Must come before set_enabled(true). OnEnable() reads this state, and if it still said
    // `gaming`, it would build the HUD and place the camera before loading has begun.
    ClientStatus::Instance().set_curClientState(ClientState::gameLoading);
    GameSystemSateManager::Instance().set_GameState(GameSystemSate::GAME_STATE_LOAD_MATCH);
    set_enabled(true);
    SetChild(ViewType::Scene, std::make_unique<SceneView>(*_match.mCurScene, *this));
    SetChild(ViewType::Sound, std::make_unique<MatchSoundView>(*this));

    SceneManager::Instance().ChangeScene(GlobalConst::SCENE_LOADING, true, true, [view = Ref<MatchView>(this)] {
        // The scene change finishes later, and by then this view may be gone or another match may
        // have become current. Holding a Ref lets the callback notice the first case, and
        // comparing with Current() the second.
        if (view && view.get() == Current()) {
            view->OnLoadingSceneLoaded();
        } else {
            Debug::LogErrorFormat("MatchView.Build, Match is null on scene changed. Cur Scene:{0}",
                                  Scenes::Instance().active());
        }
    });
}

// Runs once the loading scene is there. The screen is kept in matchLoading so that OnDestroy() can
// destroy it.
void MatchView::OnLoadingSceneLoaded() {
    matchLoading = UIManager::Current()->CreateUI(UIMatchLoading::UIResPath);
    UIMatchLoading* const screen = matchLoading ? matchLoading->GetComponent<UIMatchLoading>() : nullptr;
    if (!screen) throw MissingError("A match can't be loaded without its loading screen.");
    screen->Refresh(*this, !HasLoadingCards());
}

// Stores a model prepared ahead for the player with this index. It has to arrive before
// OnPlayerBuilt() for that player, which otherwise makes its own model. A second model for the
// same index replaces the first.
void MatchView::AddModel(std::shared_ptr<PlayerModel> model, int index) {
    modelPool[index] = std::move(model);
}

void MatchView::OnPlayerBuilt(Player* player) {
    const int slot = ViewType::Player0 + player->index;
    // A repeated call for the same player ends here, so he doesn't get a second view or a second
    // registration of this listener.
    if (HasChild(slot)) return;

    const auto prepared = modelPool.find(player->index);
    std::shared_ptr<PlayerModel> model = prepared == modelPool.end() ? nullptr : prepared->second;
    if (!model) {
        model = std::make_shared<PlayerModel>(player);
        const RoleShape* const shape = _match.tables->shapes.GetConfig(static_cast<uint32_t>(player->m_shapeID));
        // If the tables have no shape for this player, Init() is skipped and the view still gets
        // the model.
        if (shape) model->Init(*shape, false);
    }
    SetChild(slot, std::make_unique<PlayerView>(*player, *this, std::move(model)));
    Debug::LogFormat("Create PlayerView for {0}", *player);
    // UnregisterListeners() undoes this for players who have a view, so creating the view and
    // registering must stay together.
    player->AddListener(this, 0);
}

void MatchView::GetOpeningShowAnims(std::vector<std::string>& anims) const {
    const auto& shows = _match.sceneInfo->openingShows;
    // A negative index turns into a huge unsigned number here, so the single comparison below
    // rejects it along with indexes past the end. The list is then empty.
    const auto index = static_cast<size_t>(_match.openingShowIndex);
    anims = index < shows.size() ? shows[index].Anims : std::vector<std::string>();
}

// Collects the clips of both show lists of every player, in the order they are found. Shows with
// the clips a, b and b, c give a, b, c. IDs unknown to the table add nothing.
void MatchView::GetGShowAnims(std::vector<std::string>& anims) const {
    anims.clear();
    const auto addClipsOf = [&](uint32_t showId) {
        const GShowAnimData* const show = _match.tables->goalShows.GetAnimDataByID(showId);
        if (!show) return;
        for (const std::string& clip : show->anims) {
            if (std::ranges::find(anims, clip) == anims.end()) anims.push_back(clip);
        }
    };
    for (const Player* player : *_match.playerMgr) {
        std::ranges::for_each(player->gShowList, addClipsOf);
        std::ranges::for_each(player->gSingleShowList, addClipsOf);
    }
}

// Pairs a prefab path with the number of copies wanted, so kTakeOff asks for three. Paths that are
// later taken from the pool, such as kHud and kController, must be the same strings there.
void MatchView::InitPreloadList(PreloadList& list) {
    static constexpr std::pair<const char*, int> kWanted[] = {
        {ViewPaths::kBallMarker, 1},
        {ViewPaths::kRimSpark, 2},
        {"Prefab/GUI/UIBeginCounter", 1},
        {ViewPaths::kThreePointLine, 1},
        {"Prefab/Camera/OverTime", 1},
        {"Prefab/GUI/UIOvertime", 1},
        {"prefab/effect/E_Scoretoboard", 3},
        {"prefab/effect/E_Scoretoboard2", 3},
        {"Prefab/GUI/ButtonTalk3", 2},
        {"Prefab/GUI/UIGameOver", 1},
        {ViewPaths::kExchangeBall, 1},
        {"Prefab/GUI/msg/Msg_double_text_lock", 1},
        {kController, 1},
        {ViewPaths::kHud, 1},
        {ViewPaths::kBlockHit, 1},
        {ViewPaths::kTakeOff, 3},
        {ViewPaths::kLanding, 2},
        {ViewPaths::kCrown, 1},
        {"Prefab/GUI/TimerBoard", 1},
        {"Prefab/GUI/ScoreBoard", 2},
        {"Prefab/GUI/msg/Foul_24", 1},
        {"Prefab/GUI/msg/Msg_CheckBall", 1},
        {"Prefab/GUI/ButtonPause", 1},
    };
    for (const auto& [path, count] : kWanted) list.InsertUnique(path, count);
}

void MatchView::OnLoadingCompleteImpl() {
    // Tests and sets the flag in one step, so a second call can't create the panel, music and
    // cameras again. The flag is set before the work, so a call that throws halfway isn't repeated
    // either.
    if (std::exchange(initializedOnLoadingComplete, true)) return;
    Debug::Log("MatchView.OnLoadingComplete");
    // Enables the clock view once, even if the match is catching up without being shown. This registers the view's
    // listeners. Otherwise the view would miss clock events, which aren't repeated.
    auto clocks = std::make_unique<GameTimeView>(*_match.m_gameTime, *this);
    clocks->set_enabled(true);
    SetChild(ViewType::GameTime, std::move(clocks));
    m_shadowEffect = ResourceLoadManager::Instance().LoadPrefab(ViewPaths::kShadow, true, ResourceTag::etGameMatch);
    CreateInGamePanel();
    StartMusic();
    CreateCameras();
    CreateReboundMarker();
}

// The panel hangs under the UI's base panel, which isn't part of this match, so OnDestroy()
// destroys it explicitly.
void MatchView::CreateInGamePanel() {
    SceneObject& panel = SceneObject::Create("inGameInfoPanel", &UIManager::Current()->BasePanel());
    panel.layer = Layer("GUI");
    m_uiInGamePanel = panel.AddComponent<Panel>();
    panel.AddComponent<NamePlates>();
}

void MatchView::StartMusic() {
    AudioManager& audio = AudioManager::Instance();
    const core::Scene& scene = *_match.sceneInfo;
    // The pause between tracks comes from the court even if the tracks come from the league's
    // table. It is 0 if the court has no bgSound.
    const auto interval = static_cast<float>(scene.bgSound ? scene.bgSound->interval : 0);
    // A new player replaces the one in the shared AudioManager, so its track list starts empty for
    // this match.
    audio.m_bgmPlayer = std::make_shared<BGMPlayer>(PlaySequence::eRandom);
    for (std::string& track : ChooseTracks(_match.leagueType(), scene)) {
        audio.m_bgmPlayer->m_tracks.push_back({.name = std::move(track), .interval = interval});
    }

    audio.m_bgmPlayer->volume = _match.tables->common.GetFloat("gMatchBGMVolume");
    const auto setVolume = [this](AudioChannel* channel, std::string_view setting) {
        if (channel) channel->set_volume(_match.tables->common.GetFloat(setting));
    };
    setVolume(audio.m_matchEffectChannel(), "gMatchEffectVolume");
    setVolume(audio.m_narratorChannel(), "gNarrateVolume");
    audio.m_bgmPlayer->Play(PlaySequence::eRandom);
    m_musicAhead.clear();
}

// Creates the cameras of the match. The UI's camera needs no settings, since it always draws on top of the match.
void MatchView::CreateCameras() {
    // A MatchCamera that is already in the world is used again, and GetOrAdd() then finds its
    // components instead of adding more. A new copy gets the same name so that a later search
    // finds it.
    SceneObject* camera = World::Instance().Find("MatchCamera");
    if (!camera) {
        const SceneObject* const original =
            ResourceLoadManager::Instance().LoadPrefab("Prefab/Camera/MatchCamera", true, ResourceTag::etGameMatch);
        if (!original) throw MissingError("A match can't be shown without its camera.");
        camera = &InstantiateAs("MatchCamera", *original);
    }
    m_cam = camera->GetOrAdd<UCamCtrl_MatchNew>();
    m_cam->m_curMatch = &_match;
    // Has to follow the assignment of m_cam, since _UpdateCamera() returns at once without it.
    _UpdateCamera(mainRole());
    m_camFollowPath = camera->GetOrAdd<UCamCtrl_FollowPath>();
    // If this view is hidden while the match catches up, the camera stays off too.
    // PlaceCameraAtOnce() turns it on when the view is enabled.
    m_cam->set_enabled(enabled());
}

// Aims the camera at the given player's view. Without a player or his view it aims at the basket's
// stand, and if there is no scene view either, the old target stays.
void MatchView::_UpdateCamera(const Player* role) {
    if (!m_cam) return;
    if (const PlayerView* const view = role ? GetPlayerView(role->index) : nullptr) {
        m_cam->m_trLook = view->sceneObject();
    } else if (const SceneView* const scene = sceneView()) {
        m_cam->m_trLook = scene->basketView()->FindStand();
    }
}

// ---- life cycle

void MatchView::RegisterListeners() {
    // The players are missing here because OnPlayerBuilt() registers with each of them when it
    // creates his view.
    _match.AddListener(this, 0);
    _match.m_stateMachine->AddListener(this, 0);
    _match.mCurScene->mBasket->AddListener(this, 0);
}

void MatchView::UnregisterListeners() {
    for (Player* player : *_match.playerMgr) {
        if (GetPlayerView(player->index)) player->RemoveListener(this);
    }
    _match.mCurScene->mBasket->RemoveListener(this);
    _match.m_stateMachine->RemoveListener(this);
    _match.RemoveListener(this);
}

// If the client is in the state `gaming`, this view was hidden while the match caught up with simulation steps that it
// had missed. So the camera and the HUD must be brought up to date now.
void MatchView::OnEnable() {
    const ClientState client = ClientStatus::Instance().curClientState;
    Debug::LogFormat("MatchView.OnEnable, ClientState:{0}", client);
    if (client != ClientState::gaming) return;

    PlaceCameraAtOnce();
    CreateGUI();
    // CreateGUI() sets a new HUD to the full match time, but the clock has already been running,
    // so the remaining time must be written afterwards.
    if (m_uiMatch) m_uiMatch->UpdateGameTime(ToFloat(_match.m_gameTime->remainingTime));
    if (Player* const me = mainRole()) {
        InputReader::Instance().player = me;
        ShowBars(me, true);
    }
    // Repeats the entry into the current phase, so that its view and the HUD are set up as if the
    // phase had just begun.
    if (const MatchState* const state = _match.m_stateMachine->m_curState) EnterState(*state);
}

void MatchView::OnDisable() {
    Debug::Log("MatchView.OnDisable");
}

void MatchView::OnUpdate(float deltaTime) {
    if (!_match.mCurScene) return;
    if (!m_cam) Debug::LogError("MatchView.OnUpdate, m_cam is null.");

    const Player* const me = mainRole();
    if (m_uiMatch && me) {
        // The left score belongs to the local player's team. At home 10, away 7, an away player
        // sees 7 on the left and 10 on the right.
        const bool isHome = me->m_team->m_side == TeamSide::eHome;
        m_uiMatch->set_leftScore(isHome ? _match.m_homeScore() : _match.m_awayScore());
        m_uiMatch->set_rightScore(isHome ? _match.m_awayScore() : _match.m_homeScore());
    } else if (m_uiMatch) {
        Debug::LogError("MatchView.OnUpdate, mainRole is null.");
    }

    // Asks the match for its state in each frame, so only the view of the phase that is current
    // now is updated.
    if (IMatchStateView* const view = GetStateView(_match.curState())) view->Update(deltaTime);
    UpdateReboundMarker();
    UpdateHoldTip();
}

void MatchView::OnDestroy() {
    // The match can end in the middle of a phase. Its view then gets its Exit() from here, before
    // the HUD and cameras it may use are taken away.
    const MatchStateType state = _match.curState();
    if (IMatchStateView* const view = GetStateView(state)) {
        Debug::LogFormat("Exit MatchStateView {0}", state);
        view->Exit();
    }
    // Empties m_routines before stopping anything, so a change to the list during Stop() can't
    // disturb this loop, and the destructor finds nothing left to stop.
    for (RoutineHandle& routine : std::exchange(m_routines, {})) routine.Stop();

    // The screen is shut down while its object is still held. Then the object goes back under the
    // path that TakeHud() recorded.
    if (m_uiMatch) m_uiMatch->Destroy();
    ReturnToPool(m_uiMatch.object, m_uiMatchResName);
    if (m_uiController) ReleaseObject(&m_uiController->object(), kController);
    ReleaseMarkers();

    // CreateCameras() may find this camera again for a later match, so it must not keep pointers
    // into this one.
    if (m_cam) {
        m_cam->m_curMatch = nullptr;
        m_cam->set_star(nullptr);
    }
    if (m_camFollowPath) m_camFollowPath->Stop();
    if (m_uiInGamePanel) m_uiInGamePanel->object().Destroy();
    if (matchLoading) matchLoading->Destroy();
    m_uiController = {};
    m_cam = {};
    m_camFollowPath = {};
    mvpPlayer = nullptr;
    // If the view of a newer match has already registered itself, it must stay current.
    if (Current() == this) ShownMatch::Instance().view = {};
}

// Keeps the handle so that OnDestroy() or the destructor can stop the routine. Finished routines
// are removed at each start, which keeps the list from growing throughout the match.
RoutineHandle MatchView::StartCoroutineWithReturn(Routine task) {
    const RoutineHandle started = Scheduler::Instance().StartRoutine(std::move(task));
    std::erase_if(m_routines, [](const RoutineHandle& routine) { return routine.done(); });
    m_routines.push_back(started);
    return started;
}

// ---- HUD and controls

void MatchView::CreateGUI() {
    // Several phases call this, and OnEnable() does too, so an existing HUD is just shown again,
    // for example after eOver has hidden it. A HUD or controller that couldn't be created is tried
    // again at the next call.
    if (m_uiMatch) {
        m_uiMatch.object->SetActive(!IsHudHidden());
    } else {
        CreateCustomGUI();
        const bool isTournament = IsOneOf(
            _match.leagueType(), {LeagueType::LT_WEEKMATCH, LeagueType::LT_MONTHMATCH, LeagueType::LT_TEMPMATCH});
        if (m_uiMatch && isTournament) m_uiMatch->set_enableBack(false);
    }

    if (m_uiController) {
        m_uiController->set_visible(!GlobalConst::GIS_RECORD_VEDIO_HIDE_ALL());
    } else {
        CreateUIController();
    }
}

// Returns true only if the HUD has its screen component, accepts this view without an Error and
// has a timer board. CreateCustomGUI() relies on that and uses the timer board untested. Otherwise
// the object goes back to the pool.
bool MatchView::TakeHud(const std::string& path) {
    m_uiMatchResName = path;
    m_uiMatch.object = TakeFromPool(path, nullptr);
    m_uiMatch.screen = m_uiMatch.object ? m_uiMatch.object->GetComponent<IMatchUI>() : nullptr;
    bool isWhole = false;
    if (m_uiMatch) {
        m_uiMatch.object->SetActive(!IsHudHidden());
        try {
            m_uiMatch->set_matchView(this);
            isWhole = m_uiMatch->timerBoard() != nullptr;
        } catch (const Error& error) {
            Debug::LogError(error.what());
        }
    }
    if (isWhole) return true;
    if (m_uiMatch) m_uiMatch->Destroy();
    ReturnToPool(m_uiMatch.object, path);
    Debug::LogError("create match UI failed.");
    return false;
}

void MatchView::CreateCustomGUI() {
    if (m_uiMatch || !TakeHud(ViewPaths::kHud)) return;

    const GameTime& clock = *_match.m_gameTime;
    m_uiMatch->timerBoard()->isChronograph = true;
    // Starts with the full match time. OnEnable() overwrites it if the match is already under way.
    m_uiMatch->UpdateGameTime(ToFloat(clock.matchTime()));
    m_uiMatch->set_spritePrefix("gameInterface_figure_black");
    m_uiMatch->set_digitCount(2);
    for (ScoreBoard_new* board : {m_uiMatch->leftScoreBoard(), m_uiMatch->rightScoreBoard()}) {
        board->gap = 8;
        board->Initialize();
    }
    // A match without a real time limit hides its counter. Such a match has either the largest
    // possible number as its remaining time or the fake infinite mode.
    if (clock.remainingTime == IM::Number::max || clock.m_fakeInfiniteMode) m_uiMatch->ShowGameCounterUI(false);

    // The statistics view is a child of this view and not part of the HUD, so it may already
    // exist.
    if (!HasChild(ViewType::Statistics)) SetChild(ViewType::Statistics, std::make_unique<StatisticsView>(*this));
    m_uiMatch->set_enableBack(IsOneOf(_match.leagueType(), {LeagueType::LT_CAREER, LeagueType::LT_PRACTISE}));
}

void MatchView::CreateUIController() {
    SceneObject* const controls = TakeFromPool(kController, nullptr);
    if (!controls) return Debug::LogError("Error -- create UI controller failed.");
    controls->SetActive(true);
    // Includes inactive objects in the search, so the joystick is found even if it is switched off
    // in the prefab.
    InputManager::Instance().UiJoystick = controls->GetComponentBelow<UIJoystick>(Inactive::Include);
    m_uiController = controls->GetComponent<UController>();
}

void MatchView::InitStatisticsView() {
    // Does nothing until CreateCustomGUI() has created the statistics view.
    if (auto* const view = GetChild<StatisticsView>(ViewType::Statistics)) view->InitAllStatisticsData();
}

void MatchView::UpdateStatisticsView() {
    if (auto* const view = GetChild<StatisticsView>(ViewType::Statistics)) view->UpdateStatistics(false);
}

void MatchView::ShowPlayers(bool isShow) {
    for (const Player* player : *_match.playerMgr) {
        if (PlayerView* const view = GetPlayerView(player->index)) isShow ? view->Show() : view->Hide();
    }
}

// Accepts null, because OnMainRoleChanged() may have no previous or no new player to pass.
void MatchView::ShowBars(const Player* player, bool isShow) {
    const PlayerView* const view = player ? GetPlayerView(player->index) : nullptr;
    PlayerInfoVisualizer* const info = view ? view->infoVisualizer() : nullptr;
    if (!info) return;
    info->ShowStaminaBar(isShow);
    info->ShowStrengthBar(isShow);
}

void MatchView::OnMainRoleChanged(const std::string& acc_id, Player* prevMainRole, Player* curMainRole) {
    // Runs for a change in any account, while everything after the next line concerns the local
    // account alone.
    if (PlayerView* const view = prevMainRole ? GetPlayerView(prevMainRole->index) : nullptr) view->HideIndicator();
    if (acc_id != MainPlayer::Instance().AccountID()) return;

    if (PlayerView* const view = curMainRole ? GetPlayerView(curMainRole->index) : nullptr) {
        view->ShowIndicator(GlobalConst::YELLOW, true);
    }
    // May set null. Then there is no player to control, and _UpdateCamera() turns to the basket's
    // stand.
    InputReader::Instance().player = curMainRole;
    _UpdateCamera(curMainRole);
    ShowBars(prevMainRole, false);
    ShowBars(curMainRole, true);
}

// ---- phases of the match

void MatchView::OnEnterState(MatchState* lastState, MatchState* state) {
    // The work is in EnterState() so that OnEnable() can run it too, where there is no change of
    // state and no last state.
    EnterState(*state);
}

void MatchView::EnterState(const MatchState& state) {
    // OnExitState() keeps a picture when a goal or foul ends. It remains through eBegin, and
    // entering another phase drops it.
    if (state.m_eState != MatchStateType::eBegin) DropKeptScreenShot();
    // InputReader has updated the controls before this frame's turns, so it would hide them a frame late.
    if (m_uiController && InputReader::HidesControls(state.m_eState)) m_uiController->set_isTransparent(true);
    IMatchStateView* const view = GetStateView(state.m_eState);
    // Skips Enter() if the state machine has already moved on from this state, because the view
    // would then start a phase that is over.
    if (view && &state == _match.m_stateMachine->m_curState) {
        Debug::LogFormat("Enter MatchStateView {0}", state.m_eState);
        view->Enter();
    }

    switch (state.m_eState) {
        case MatchStateType::eBegin:
            CreateGUI();
            PlaceCameraAtOnce();
            // Stays set until ePlaying or BeginCloseUp() clears it.
            if (m_cam) m_cam->m_PositionImmediately = true;
            // Both controllers sit on the same camera object, so the path must not go on moving
            // it.
            if (m_camFollowPath) m_camFollowPath->set_enabled(false);
            break;
        case MatchStateType::ePlaying:
            if (m_cam) m_cam->m_PositionImmediately = false;
            break;
        case MatchStateType::eFoul:
            if (m_uiMatch) m_uiMatch->ShowMsg(MatchUIMessage::eFoul_24, true);
            break;
        case MatchStateType::eOver:
            tipView()->HideAllTip();
            // Hides the HUD without giving it back; OnDestroy() returns it to the pool.
            if (m_uiMatch) m_uiMatch.object->SetActive(false);
            if (m_uiController) m_uiController->set_visible(false);
            break;
        case MatchStateType::eTipOff:
            CreateGUI();
            break;
        case MatchStateType::ePlayerCloseUp:
            BeginCloseUp();
            break;
        default:
            break;
    }
}

void MatchView::OnExitState(MatchState* state) {
    // The picture is taken before the phase's view exits and the cleanup below runs, so it still
    // shows the end of the goal or foul.
    const bool isBeforeAttack = IsOneOf(state->m_eState, {MatchStateType::eGoal, MatchStateType::eFoul});
    if (m_cam && isBeforeAttack) KeepScreenShot(m_cam->camera());
    if (IMatchStateView* const view = GetStateView(state->m_eState)) view->Exit();

    switch (state->m_eState) {
        case MatchStateType::ePlaying:
            _ShowCheckBallIndicator(false);
            // The marker is just hidden here, since play may resume. It goes back to the pool when
            // eOver ends.
            if (m_goRebPlacementTip) m_goRebPlacementTip->SetActive(false);
            ReturnToPool(mGoIndicator, ViewPaths::kThreePointLine);
            break;
        case MatchStateType::eFoul:
            if (m_uiMatch) m_uiMatch->ShowMsg(MatchUIMessage::eFoul_24, false);
            break;
        case MatchStateType::eOver:
            if (m_camFollowPath) m_camFollowPath->Stop();
            ReturnToPool(m_goRebPlacementTip, ViewPaths::kBallMarker);
            break;
        case MatchStateType::eOverTime:
        case MatchStateType::eOpening:
            ReturnToFollowCamera();
            break;
        default:
            break;
    }
}

void MatchView::PlaceCameraAtOnce() {
    if (!m_cam) return;
    // Moves the players' models to their positions immediately. Nobody sees this, since the camera cuts in this frame.
    for (const Player* player : *_match.playerMgr) {
        if (PlayerView* const view = GetPlayerView(player->index)) view->ImmSync();
    }
    m_cam->set_enabled(true);
    // Comes after the models have moved, because the camera's target can be one of them.
    m_cam->Positioning(true);
}

// While the match camera is off, the camera for the layer "Player" is asked for instead. The
// result can be null.
Camera* MatchView::CameraOfPlayers() const {
    if (!m_cam) return nullptr;
    return m_cam->enabled() ? m_cam->camera() : Camera::Of(Layer("Player"));
}

void MatchView::ReturnToFollowCamera() {
    if (!m_camFollowPath) return;
    m_camFollowPath->Stop();
    m_camFollowPath->set_enabled(false);
    // Needs no test of its own, because CreateCameras() sets m_cam before m_camFollowPath and
    // OnDestroy() clears both.
    m_cam->set_enabled(true);
}

void MatchView::BeginCloseUp() {
    CreateGUI();
    PlaceCameraAtOnce();
    if (m_cam) {
        // The camera has just been placed at once. Clearing the flag and setting the speed lets
        // the close-up move from there.
        m_cam->m_PositionImmediately = false;
        m_cam->m_moveSpeed = m_cam->m_CloseUpRestoreSpeed;
    }
    StartCoroutine(ZoomOnMainRole());
    if (m_uiMatch && _match.m_gameTime->m_bOverTime) m_uiMatch->ShowGameCounterUI(false);
    if (PlayerView* const view = mvpPlayer ? GetPlayerView(mvpPlayer->index) : nullptr) view->SetCrownState(true);
}

// Moves the camera close to the local player. First waits a few frames, until his model has its position and pose.
Routine MatchView::ZoomOnMainRole() {
    constexpr int kFrames = 5;
    for (int i = 0; i < kFrames; ++i) co_await NextFrame();

    // The player and his view are looked up after the wait, since either may have changed or gone
    // during those frames.
    const Player* const me = mainRole();
    const PlayerView* const view = me ? GetPlayerView(me->index) : nullptr;
    const SceneObject* const head = view && view->model ? view->model->head() : nullptr;
    if (head && m_cam) m_cam->m_Zoom->SetZoom(head->transform.position(), ZoomType::ePlayerCloseUp);
}

// ---- the result

Team* MatchView::GetWinTeam() const {
    // Names a winner even for a draw, going from the strongest reason to the weakest: having left,
    // the score, a forfeit, and last the kind of match.
    Team* const home = _match.m_homeTeam.get();
    Team* const away = _match.m_awayTeam.get();
    const Player* const me = mainRole();
    const MatchMsgCenter& session = MatchMsgCenter::Instance();
    // Whoever has left a match loses it, even if he had more points.
    if (me && !_match.IsDraw() && session.hasLost()) return me->rivalTeam();
    // With no local player a draw goes to the home team, because 10 >= 10 holds.
    if (!_match.IsDraw() || !me) return _match.m_homeScore() >= _match.m_awayScore() ? home : away;
    // From here on the score is level and there is a local player, so a forfeit decides if there
    // was one.
    if (const std::optional<bool> hasWon = session.hasWonByForfeit()) return *hasWon ? me->m_team : me->rivalTeam();

    const bool isFirstPractice = me->m_team == away && _match.leagueType() == LeagueType::LT_PRACTISE &&
                                 !MainPlayer::Instance().IsPractisePveCompleted(1);
    // A draw against people counts as a win for the local player's team, and other draws as a
    // loss. The exception is practice 1 while it isn't completed, if he plays for the away team.
    return _match.isPVP() || isFirstPractice ? me->m_team : me->rivalTeam();
}

// GetWinTeam() names the local player's team at 15:15 between people, so this tells a true draw
// from a win. It tests has_value() because a forfeit that he lost also decides the match.
bool MatchView::isLevel() const {
    return _match.isPVP() && _match.IsDraw() && !MatchMsgCenter::Instance().hasWonByForfeit().has_value();
}

// Is the opposite of GetWinTeam(), so it names a team for a draw as well.
Team* MatchView::GetLoseTeam() const {
    return GetWinTeam() == _match.m_homeTeam.get() ? _match.m_awayTeam.get() : _match.m_homeTeam.get();
}

}  // namespace hc
