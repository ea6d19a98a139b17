/*
 * Runs scene changes as a chain: ChangeScene() or GoTo() calls ClearAndLoad(), which frees assets
 * and then calls Load(), and the routine FollowLoad() finishes the work over several frames.
 * LoadSceneAsync() enters the chain at Load(), without clearing. m_loadingScene is set from the
 * request until EndLoad(), which also starts a scene that GoTo() has queued in the meantime. Each
 * change of m_loadingScene must be followed by UpdateLoadingState(), because ChangeScene() decides
 * by the state in ClientStatus.
 */
#include "client/ui/SceneManager.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/QualityManager.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/audio/AudioManager.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/SceneConfig.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

bool IsUIScene(std::string_view name) {
    return name == GlobalConst::SCENE_STARTUP || name == GlobalConst::SCENE_HALL || name == GlobalConst::SCENE_MATCH;
}

// Also true while only tables are loading, unlike isSceneLoading(). False in the state
// LoadingFinish, which OnCourtLoaded() sets.
bool IsLoading() {
    return ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading;
}

}  // namespace

void SceneManager::Init() {
    NowSceneName = BeforeSceneName = Scenes::Instance().active();
    object().staysAcrossScenes = true;
}

void SceneManager::OnDestroyed() {
    // ClientStatus keeps its state apart from this component. If it stayed at Loading,
    // IsCanChangeScene() would go on refusing every scene.
    ClientStatus::Instance().CurrentSceneState = LoadSceneState::NotLoading;
}

// ---- changing scenes

bool SceneManager::IsCanChangeScene(std::string_view vSceneName) const {
    return !IsLoading() && !vSceneName.empty() && vSceneName != NowSceneName &&
           vSceneName != GlobalConst::SCENE_LOADING;
}

bool SceneManager::ChangeScene(std::string_view vSceneName, bool unload, bool async_mode,
                               std::function<void()> onSceneLoaded) {
    Debug::LogFormat("ChangeScene:{0}", vSceneName);
    // Control then goes on to IsCanChangeScene(), which refuses this name, so the result is false
    // although the callback has run.
    if (vSceneName == GlobalConst::SCENE_LOADING && onSceneLoaded) onSceneLoaded();
    // The court has already been loaded under its own name, so only the names change. After a
    // change from the hall to a court, BeforeSceneName is still the hall; this sets both names to
    // "Game".
    if (vSceneName == GlobalConst::SCENE_GAME && IsUIScene(BeforeSceneName) && !IsLoading()) {
        NowSceneName = BeforeSceneName = GlobalConst::SCENE_GAME;
        return true;
    }
    if (!IsCanChangeScene(vSceneName)) return false;
    ClearAndLoad(vSceneName, std::move(onSceneLoaded));
    return true;
}

void SceneManager::GoTo(std::string_view vSceneName) {
    Debug::LogFormat("GoTo:{0}", vSceneName);
    if (m_loadingScene.empty()) {
        ClearAndLoad(vSceneName, {});
    } else {
        // The latest request wins. If the hall is loading and another scene is queued, a request
        // for the hall empties the queue, because the current load already leads there.
        m_nextScene = vSceneName == m_loadingScene ? "" : vSceneName;
    }
}

void SceneManager::ClearAndLoad(std::string_view vSceneName, std::function<void()> onSceneLoaded) {
    m_loadingScene = vSceneName;  // set now, so that a second call in this frame doesn't load the scene twice
    UpdateLoadingState();
    // Clearing may finish later, so the callback holds a Ref, which shows whether this manager
    // still exists, and its own copy of the name, because `vSceneName` is only a view.
    ClearLastSceneRes({ResourceTag::etSoundEffect},
                      [manager = Ref<SceneManager>(this), name = m_loadingScene, onSceneLoaded] {
                          if (manager) manager->Load(name, std::make_shared<AsyncOp>(), onSceneLoaded);
                      });
}

std::shared_ptr<const SceneManager::AsyncOp> SceneManager::LoadSceneAsync(std::string_view vSceneName,
                                                                          std::function<void()> act) {
    if (IsLoading()) Debug::LogErrorFormat("SceneManager LoadSceneAsync isloading error: {0}", vSceneName);
    const auto op = std::make_shared<AsyncOp>();
    Load(vSceneName, op, std::move(act));
    return op;
}

void SceneManager::Load(std::string_view vSceneName, std::shared_ptr<AsyncOp> op, std::function<void()> act) {
    // Repeated for LoadSceneAsync(), which doesn't pass through ClearAndLoad().
    m_loadingScene = vSceneName;
    UpdateLoadingState();
    m_load = ChangeSceneSimple(vSceneName);
    StartRoutine(FollowLoad(m_load, std::move(op), std::move(act)));
}

// Spreads the work after the load over several frames, so that none of them takes too long.
Routine SceneManager::FollowLoad(std::shared_ptr<const SceneLoad> load, std::shared_ptr<AsyncOp> op,
                                 std::function<void()> act) {
    co_await NextFrame();
    while (!load->isDone) {
        // Loading fills the first 80 percent, so a load at 0.5 reports 0.4. The rest is left for
        // the steps after it.
        op->progress = load->progress * 0.8f;
        co_await NextFrame();
    }
    // A failed load doesn't call `act`. Its operation is done with a progress of at most 0.8,
    // while a successful one ends at 1.
    if (load->hasFailed) {
        // After a failure, the old scene remains, so NowSceneName doesn't change.
        op->isDone = true;
        EndLoad();
        co_return;
    }
    // This ends the load and may start a queued one, which replaces m_load. The routine therefore
    // works with its own `load` and `op`, and the steps below may run while the next scene is
    // already loading.
    SceneLoadedSetting(load->name);
    op->progress = 0.85f;
    co_await NextFrame();

    if (LuaScriptMgr* const scripts = LuaScriptMgr::Instance()) scripts->LuaGC();
    op->progress = 0.9f;
    co_await NextFrame();

    PlayerSceneMusic(load->name);
    op->progress = 0.95f;
    co_await NextFrame();

    if (act) act();
    *op = {.progress = 1, .isDone = true};
    World::Instance().framesPerSecond = QualityManager::kFramesPerSecond;
}

void SceneManager::SceneLoadedSetting(std::string_view name) {
    // Must come before NowSceneName is overwritten. From the hall to a court, BeforeSceneName
    // becomes the hall and NowSceneName becomes "Game". If there was no current scene, both come
    // from the new one.
    BeforeSceneName = NowSceneName.empty() ? std::string(name) : NowSceneName;
    NowSceneName = HasCourt(name) ? GlobalConst::SCENE_GAME : name;
    EndLoad();
    OnSceneLoad();
}

void SceneManager::EndLoad() {
    m_loadingScene.clear();
    m_load = nullptr;
    UpdateLoadingState();
    // m_loadingScene must be empty by now, or GoTo() would only queue the scene again. The
    // exchange empties the queue first, so that the scene isn't loaded a second time after its own
    // load.
    if (!m_nextScene.empty()) GoTo(std::exchange(m_nextScene, {}));
}

bool SceneManager::HasCourt(std::string_view vSceneName) {
    const auto* const courts = ConfigManager::Instance().TryGetConfig<SceneConfig>();
    // Without the scene table, no scene counts as a court, and NowSceneName gets the scene's own
    // name.
    return courts &&
           std::ranges::any_of(courts->configs, [&](const auto& row) { return row.second.resourceId == vSceneName; });
}

// ---- loading state

float SceneManager::progress() const {
    // m_load is null while assets are being cleared, so the progress is 0 although
    // isSceneLoading() is already true.
    return m_load ? m_load->progress : 0;
}

void SceneManager::set_areTablesLoading(bool areLoading) {
    m_areTablesLoading = areLoading;
    UpdateLoadingState();
}

void SceneManager::OnCourtLoaded() {
    // Holds only until the next UpdateLoadingState(), which writes either Loading or NotLoading.
    ClientStatus::Instance().CurrentSceneState = LoadSceneState::LoadingFinish;
}

void SceneManager::UpdateLoadingState() {
    const bool isLoading = m_areTablesLoading || !m_loadingScene.empty();
    ClientStatus::Instance().CurrentSceneState = isLoading ? LoadSceneState::Loading : LoadSceneState::NotLoading;
}

// ---- steps of a scene change

std::shared_ptr<const SceneLoad> SceneManager::ChangeSceneSimple(std::string_view vSceneName) {
    return Scenes::Instance().Load(vSceneName);
}

void SceneManager::ClearLastSceneRes(const std::vector<ResourceTag>& tags, std::function<void()> finishCallback) {
    ResourceLoadManager::Instance().UnloadRefZeroResource();
    ResourceLoadManager::Instance().UnloadUnusedAssetsTagList(tags, true, std::move(finishCallback));
}

bool SceneManager::FromMatchToUI(std::string_view newScene) const {
    return NowSceneName == GlobalConst::SCENE_GAME && IsUIScene(newScene);
}

void SceneManager::PlayerSceneMusic(std::string_view vName) {
    AudioManager& audio = AudioManager::Instance();
    if (audio.mute()) return;
    // Other scenes, such as courts, start no music here.
    if (vName == GlobalConst::SCENE_STARTUP) audio.PlaySpecifiedMusic("Login", 0);
    if (vName == GlobalConst::SCENE_HALL) audio.PlaySpecifiedMusic("Hall", 1);
}

}  // namespace hc
