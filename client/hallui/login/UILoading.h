// The screen between the login and the hall. The first three quarters of its progress bar show how many tables have
// been read. The last quarter stands for steps that other modules have registered. After the last step, the screen
// notifies its listeners, and stays until the scene changes.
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
    // A function that returns whether a step is done.
    using ProcState = std::function<bool()>;

    // onTablesRead is raised when all tables have been read. Its listeners can then register steps with
    // RegisterEvent().
    struct Events : Singleton<Events> {
        Event<UILoading&> onTablesRead;
    };

    std::string staticBgTexture;  // name of the background texture; empty: a random one
    std::string staticTip;        // text of the tip; empty: the text in the XML template

    // Registers a step. The last one registered runs first. The screen waits until `check` returns true for each step,
    // or until the `frames` of all steps together have passed.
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
    void RunSteps();
    void OnLoadFinish();

    UILoadingOld m_widgets;
    int pendingFileCount = 0;  // number of files left to read when the screen opened
    bool configLoaded = false;
    std::vector<Step> ProcessEvents;
    ProcState curState;
    int totalFrame = 0;
    int curFrame = 0;
    bool PorcessOver = false;
};

}  // namespace hc
