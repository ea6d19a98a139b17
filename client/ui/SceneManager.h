// Switches between the client's scenes: frees what the last one used, loads the next over several frames, and starts
// its music. It alone says which scene stands and whether anything loads, here and in ClientStatus; loading screens
// tell it what they do. A match is no scene of its own; while one runs, the current scene's name is "Game".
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

    std::string NowSceneName;  // these two are written here alone
    std::string BeforeSceneName;
    Event<> OnSceneLoad;
    // The loading screen behind which a match was left is gone.
    Event<> onSwitchLoadingClosed;

    // False when nothing is to be loaded, or a load is under way. `unload` and `async_mode` make no difference.
    bool ChangeScene(std::string_view vSceneName, bool unload = true, bool async_mode = false,
                     std::function<void()> onSceneLoaded = {});
    bool IsCanChangeScene(std::string_view vSceneName) const;
    // Leads there in any case: anew when the scene stands already, and after the one that is just loading.
    void GoTo(std::string_view vSceneName);
    std::shared_ptr<const AsyncOp> LoadSceneAsync(std::string_view vSceneName, std::function<void()> act = {});
    // The stage's load, and nothing else.
    std::shared_ptr<const SceneLoad> ChangeSceneSimple(std::string_view vSceneName);
    void ClearLastSceneRes(const std::vector<ResourceTag>& tags, std::function<void()> finishCallback);
    bool FromMatchToUI(std::string_view newScene) const;
    void PlayerSceneMusic(std::string_view vName);
    // A scene has come: the names move on, and the load is over.
    void SceneLoadedSetting(std::string_view name);
    // One on which matches are played.
    static bool HasCourt(std::string_view vSceneName);

    // ---- for loading screens
    bool isSceneComing() const { return !m_coming.empty(); }
    float progress() const;  // of the scene that comes, from 0 to 1
    void set_areTablesLoading(bool areLoading);
    // The court has come, and what belongs to the match is still being loaded.
    void OnCourtLoaded();

    void Init() override;

protected:
    void OnDestroyed() override;

private:
    void ClearAndLoad(std::string_view vSceneName, std::function<void()> onSceneLoaded);
    void Load(std::string_view vSceneName, std::shared_ptr<AsyncOp> op, std::function<void()> act);
    void EndLoad();
    void Settle();
    Routine FollowLoad(std::shared_ptr<const SceneLoad> load, std::shared_ptr<AsyncOp> op, std::function<void()> act);

    std::string m_coming;  // empty for none
    std::string m_wanted;  // where to go after that
    std::shared_ptr<const SceneLoad> m_load;
    bool m_areTablesLoading = false;
};

}  // namespace hc
