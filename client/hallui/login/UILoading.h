// The screen between the login and the hall. Three quarters of its bar are the tables that are still being read, the
// rest is steps that others have registered; then it tells its listeners, once. It stays until the scene changes.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Singleton.h"
#include "client/ui/LoadingScreen.h"
#include "client/ui/UILoadingOld.h"

namespace hc {

class UILoading : public LoadingScreen {
public:
    // Whether a step is done.
    using ProcState = std::function<bool()>;

    // The tables are read: now is the time to register steps.
    struct Events : Singleton<Events> {
        Event<UILoading&> onTablesRead;
    };

    std::string staticBgTexture;  // empty: one by chance
    std::string staticTip;        // empty: the template's

    // The step that was registered last runs first. It is waited for until it is done, or all have used their frames.
    void RegisterEvent(Routine routine, ProcState check, int frames);

protected:
    void OnCreated() override;
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    struct Step {
        Routine routine;
        ProcState check;
    };

    void FollowTables();
    void FollowSteps();
    void OnLoadFinish();

    UILoadingOld m_widgets;
    int pendingFileCount = 0;  // when it was opened
    bool configLoaded = false;
    std::vector<Step> ProcessEvents;
    ProcState curState;
    int totalFrame = 0;
    int curFrame = 0;
    bool PorcessOver = false;
};

}  // namespace hc
