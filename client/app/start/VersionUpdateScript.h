// The screen that runs the version check. In each frame it performs the steps that VersionUpdateManager has queued.
// When the packages are loaded, it loads the scene "Startup". Tips are popups that stop the check until the player
// presses one of their buttons.
//
// The manager's worker thread never touches a widget. It writes to `m_display`, from which each frame updates the
// widgets.
#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "base/Event.h"
#include "client/common/SDKDefine.h"
#include "client/resources/update/UpdateStep.h"
#include "stage/objects/Component.h"

namespace hc {

class Label;
class ObbPathUtility;
class ProgressBar;

class VersionUpdateScript : public Component {
public:
    // From this many MiB on, CheckBeforDownLoadState() asks a player without Wi-Fi first. Currently nobody is asked,
    // because VersionUpdateManager starts each download directly.
    static constexpr int CHECK_WIFISATE_RES_SIZE = 20;

    SDKDefine::ShowPat showPat = SDKDefine::ShowPat::NORMAL;
    bool isHeldBack = false;  // while this is true, the next scene isn't loaded
    Ref<ObbPathUtility> obbComp;

    // Starts the version check. Its first step depends on the build.
    void Init();
    // Starts the version check with `step`.
    void BeginWith(UpdateStepType step);

    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;
    void OnDestroyed() override;

private:
    struct Display {
        std::string loadingText;
        std::string checkingText;
        float progress = 0;
        bool showsChecking = true;
        bool showsProgress = false;
    };

    // --- steps
    void Perform(const UpdateStep& step);
    void ChangeVersionLabel();
    void CheckBeforDownLoadState();
    Routine LoadResouces();
    Routine LoadStartUpScene();

    // --- display of the progress. The worker thread may change `m_display`, too.
    void ListenToManager();
    template <class Change>
    void ChangeDisplay(Change change);
    void ShowProgress(float progress, std::string text);
    void OnUpdateFinished();
    void RefreshDisplay();

    // --- tips: popups that the player must answer
    void ListenToButtons();
    void OnUpdateTips(TipsMessage tip);
    void AnswerTip(bool isOk);
    void ShowNetworkRestrict();

    Ref<Label> m_LoadingLbl;
    Ref<Label> m_CheckingTipsLbl;
    Ref<Label> m_VersionLbl;
    Ref<SceneObject> m_ProgressBarGo;
    Ref<ProgressBar> m_ProgressBar;
    Ref<SceneObject> m_TipsGo;
    Ref<SceneObject> m_TipsSureBtn;
    Ref<SceneObject> m_TipsCanelBtn;
    Ref<Label> m_TipsLal;
    Ref<SceneObject> m_TimeOut;
    Ref<SceneObject> m_NetworkError;
    std::vector<Subscription> m_clicks;

    TipsMessage messageType = TipsMessage::NONE;
    std::mutex m_displayLock;
    Display m_display;
};

}  // namespace hc
