// The screen of the version check, and its motor: each frame it performs the steps that VersionUpdateManager has
// queued, until the packages are loaded and the scene "Startup" takes over. A tip stops it until a button is pressed.
//
// The manager's worker never touches a widget. It writes down what is to be shown, and the frame shows that.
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
    // From this size on, in MiB, a player on a carrier's network is asked first.
    static constexpr int CHECK_WIFISATE_RES_SIZE = 20;

    SDKDefine::ShowPat showPat = SDKDefine::ShowPat::NORMAL;
    bool isHeldBack = false;  // the next scene must wait
    Ref<ObbPathUtility> obbComp;

    // Both switch the screen on; the first chooses the step that fits the build.
    void Init();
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

    // --- what is shown; from any thread
    void ListenToManager();
    template <class Change>
    void ChangeDisplay(Change change);
    void ShowProgress(float progress, std::string text);
    void OnUpdateFinished();
    void RefreshDisplay();

    // --- tips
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
