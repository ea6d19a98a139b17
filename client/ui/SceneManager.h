// Switches between the client's scenes: frees what the last one used, loads the next over several frames, and starts
// its music. A match is no scene of its own; while one runs, the current scene's name is "Game". Whether a scene is
// loading is in ClientStatus, where the loading screens write it too.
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

    std::string NowSceneName;
    std::string BeforeSceneName;
    Event<> OnSceneLoad;
    // The loading screen behind which a match was left is gone.
    Event<> onSwitchLoadingClosed;

    // False when nothing is to be loaded, or a load is under way. `unload` and `async_mode` make no difference.
    bool ChangeScene(std::string_view vSceneName, bool unload = true, bool async_mode = false,
                     std::function<void()> onSceneLoaded = {});
    bool IsCanChangeScene(std::string_view vSceneName) const;
    std::shared_ptr<const AsyncOp> LoadSceneAsync(std::string_view vSceneName, std::function<void()> act = {});
    // The stage's load, and nothing else.
    std::shared_ptr<const SceneLoad> ChangeSceneSimple(std::string_view vSceneName);
    void ClearLastSceneRes(const std::vector<ResourceTag>& tags, std::function<void()> finishCallback);
    bool FromMatchToUI(std::string_view newScene) const;
    void PlayerSceneMusic(std::string_view vName);
    // A scene has come: the names move on, and the load is over.
    void SceneLoadedSetting(std::string_view name);

    void Init() override;

private:
    Routine FollowLoad(std::shared_ptr<const SceneLoad> load, std::shared_ptr<AsyncOp> op, std::function<void()> act);
};

}  // namespace hc
