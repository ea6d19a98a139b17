// Changes the client's scenes: frees assets that nothing uses any more, loads the next scene over several frames, and
// starts its music. Only this class records which scene is current and whether anything is loading, here and in
// ClientStatus. Loading screens report their progress to it. During a match, the current scene's name is "Game", on any
// court.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "client/common/ComponentSingleton.h"

namespace hc {

struct SceneLoad;
enum class ResourceTag : int16_t;

class SceneManager : public ComponentSingleton<SceneManager> {
public:
    struct AsyncOp {
        float progress = 0;
        bool isDone = false;
    };

    // Names of the current and the previous scene. Only SceneManager writes them.
    std::string NowSceneName;
    std::string BeforeSceneName;

    Event<> OnSceneLoad;
    // Raised when SceneLoading, the loading screen after a match, has closed.
    Event<> onSwitchLoadingClosed;

    // Starts to load a scene. Returns false if there is nothing to load, or if something is loading already. The name
    // "Loading" loads nothing, and only calls `onSceneLoaded` immediately. "Game" normally loads nothing either, and
    // only becomes the current scene's name. `unload` and `async_mode` have no effect.
    bool ChangeScene(std::string_view vSceneName, bool unload = true, bool async_mode = false,
                     std::function<void()> onSceneLoaded = {});
    bool IsCanChangeScene(std::string_view vSceneName) const;
    // Starts to load the scene, even if it is the current one. If another scene is loading, this one is loaded
    // afterwards.
    void GoTo(std::string_view vSceneName);

    std::shared_ptr<const AsyncOp> LoadSceneAsync(std::string_view vSceneName, std::function<void()> act = {});
    // Only loads the scene. Doesn't free resources or start music.
    std::shared_ptr<const SceneLoad> ChangeSceneSimple(std::string_view vSceneName);

    void ClearLastSceneRes(const std::vector<ResourceTag>& tags, std::function<void()> finishCallback);
    bool FromMatchToUI(std::string_view newScene) const;
    void PlayerSceneMusic(std::string_view vName);
    // Called when a scene has loaded. Updates NowSceneName and BeforeSceneName, and ends the load.
    void SceneLoadedSetting(std::string_view name);
    // Returns whether matches are played in this scene.
    static bool HasCourt(std::string_view vSceneName);

    // ---- for loading screens
    bool isSceneLoading() const { return !m_loadingScene.empty(); }
    float progress() const;  // of the scene that is loading, from 0 to 1
    void set_areTablesLoading(bool areLoading);
    // Called when the court has loaded, but not yet the rest of the match.
    void OnCourtLoaded();

    void Init() override;

protected:
    void OnDestroyed() override;

private:
    void ClearAndLoad(std::string_view vSceneName, std::function<void()> onSceneLoaded);
    void Load(std::string_view vSceneName, std::shared_ptr<AsyncOp> op, std::function<void()> act);
    void EndLoad();
    void UpdateLoadingState();
    Routine FollowLoad(std::shared_ptr<const SceneLoad> load, std::shared_ptr<AsyncOp> op, std::function<void()> act);

    std::string m_loadingScene;  // the scene that is loading; empty if none is
    std::string m_nextScene;     // the scene to load after m_loadingScene; empty if there is none
    std::shared_ptr<const SceneLoad> m_load;
    bool m_areTablesLoading = false;
};

}  // namespace hc
