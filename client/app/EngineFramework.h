// The one component that carries the whole client. The scene "Startup" asks for it; it then starts everything in order,
// stands below World::systemRoot(), where neither scenes nor scripts can end it, and drives the rooms from the stage's
// frames. It also hears when a scene has come, when the game goes to the background, and when it quits. Each of these
// is one function: a list of steps.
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

    // Scripts call it often; every second call frees something.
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
    void SaveChanges();

    std::unique_ptr<ClientConfigCustomizer> m_tableCustomizer;
    std::unique_ptr<DebuggerEx> m_debugger;
    Ref<DeveloperTools> m_developerTools;
    std::vector<Subscription> m_subscriptions;
    Clock::Duration pauseTime = Clock::Now();
    int mLuaGCTriggerThreshold = 0;
    bool m_hasToldOfDisk = false;
    PersistentPopup m_diskBox;
};

// A scene may carry it as a marker. It creates nothing: SceneProc does.
class EngineFrameworkCreater : public Component {};

}  // namespace hc
