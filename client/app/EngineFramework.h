// The component that runs the whole client. SceneProc creates it in the scene "Startup". It starts all parts of the
// client in order, and updates them in each frame. It also handles a loaded scene, the change to the background and
// back, and the end of the program. Its object becomes a child of World::systemRoot(), where neither scenes nor scripts
// can destroy it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Clock.h"
#include "base/Event.h"
#include "client/common/ComponentSingleton.h"
#include "client/session/Prompts.h"

namespace hc {

class ClientConfigCustomizer;
class DebuggerEx;
class DeveloperTools;

class EngineFramework : public ComponentSingleton<EngineFramework> {
public:
    EngineFramework();
    ~EngineFramework() override;

    // Frees memory. Scripts may call this often, so only every second call does something: it alternately frees unused
    // assets and collects the scripts' garbage.
    void TriggerObjectTranslatorClear();

    static void HandleException(const std::exception& exception);
    static std::string GetConnType(int type);

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnLateUpdate(const StageTime& time) override;
    void OnFixedStep(const StageTime& time) override;
    void OnDestroyed() override;

private:
    void ReadServerConfig();
    void StartDebugging();
    void StopDebugging();
    void OnLevelWasLoaded(int level);
    void OnApplicationPause(bool pause);
    void OnApplicationQuit();
    bool IsLoadingTooSlowly(const StageTime& time);
    void SaveChanges();

    std::unique_ptr<ClientConfigCustomizer> m_tableCustomizer;
    std::unique_ptr<DebuggerEx> m_debugger;
    Ref<DeveloperTools> m_developerTools;
    std::vector<Subscription> m_subscriptions;
    Clock::Duration pauseTime = Clock::Now();
    int mLuaGCTriggerThreshold = 0;
    float m_missingFrames = 0;  // by how many frames the loading of a match is late; see IsLoadingTooSlowly()
    bool m_wasSaveErrorShown = false;
    PersistentPopup m_saveErrorPopup;
};

// Does nothing, since SceneProc creates the EngineFramework. Scenes may still contain this component.
class EngineFrameworkCreater : public Component {};

}  // namespace hc
