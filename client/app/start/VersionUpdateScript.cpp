/*
 * Runs the version check as a chain of steps that VersionUpdateManager keeps. OnUpdate() asks for
 * the steps in each frame, and Perform() carries them out or starts routines for them. Once the
 * resources are complete, OnUpdateFinished() leads to LoadResouces() and then to
 * LoadStartUpScene(). Reports on progress are written to m_display under a lock and reach the
 * widgets in RefreshDisplay(). BeginWith() has to come first, because it connects the manager and
 * the buttons.
 */
#include "client/app/start/VersionUpdateScript.h"

#include "base/Debug.h"
#include "client/app/start/PackageRequest.h"
#include "client/common/CommonFunction.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/PhoneServices.h"
#include "client/common/Texts.h"
#include "client/platform/LoginManager.h"
#include "client/platform/ThirdPartManager.h"
#include "client/platform/reports/ErrorReports.h"
#include "client/resources/bundles/CDynamicLoader.h"
#include "client/resources/bundles/StartupBundles.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/loader/CloaderManager.h"
#include "client/resources/update/Downloader.h"
#include "client/resources/update/ObbPathUtility.h"
#include "client/resources/update/VersionUpdateManager.h"
#include "client/script/LuaBinder.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/ScrollView.h"

namespace hc {

using CommonFunction::GetLanguageTextString;
using GameUtils::GetComponentInChild;

namespace {

// Highest value of the progress bar after the download. The bar doesn't look full then, because the game still has to
// load.
constexpr float kNearlyDone = 0.99f;

// AsBefore leaves the buttons as the previous popup arranged them.
enum class Buttons { AsBefore, OkOnly, Both };
// What a click leads to. AnswerTip() carries it out.
enum class Answer { Close, Quit, CheckAgain, OpenStore, GoOn, Download, Restart };

// One row for each popup. Cancel quits the game unless the row says otherwise: in the row
// VERSION_UPDAGE_FORCE it quits, but in VERSION_UPDAGE_FREE it goes on with the present version.
struct TipForm {
    const char* textKey;
    Buttons buttons;
    Answer ok;
    Answer cancel = Answer::Quit;
};

// The popups of the version check, in the order of TipsMessage. If a key has no text, the key itself is shown.
constexpr TipForm kTips[] = {
    {"", Buttons::AsBefore, Answer::Close},
    {"GAME_VERSION_ERROR1", Buttons::AsBefore, Answer::CheckAgain},
    {"VERSION_UPDAGE_FORCE", Buttons::Both, Answer::OpenStore},
    {"VERSION_UPDAGE_FREE", Buttons::Both, Answer::OpenStore, Answer::GoOn},
    {"", Buttons::AsBefore, Answer::Close},
    {"VERSION_UPDAGE_FAIL_CONF_ERROR", Buttons::OkOnly, Answer::Quit},
    {"VERSION_UPDAGE_FAIL_NETWORK_ERROR", Buttons::Both, Answer::CheckAgain},
    {"VERSION_UPDAGE_FAILD_EXZIP_ERROR", Buttons::Both, Answer::CheckAgain},
    {"NOTWIFI", Buttons::Both, Answer::Download},
    {"GAME_VERSION_ERROR2", Buttons::OkOnly, Answer::Quit},
    {"VERSION_UPDATE_FAILD_CHECK_CRC_ERROR", Buttons::OkOnly, Answer::Quit},
    {"NETWORK_NO_OPEN", Buttons::AsBefore, Answer::Close},
    {"GMAE_UPDAGE_NEED_RESET", Buttons::AsBefore, Answer::Restart},
    {"Game Files is need download", Buttons::OkOnly, Answer::Close},
};
// The table is indexed by the message's value, so its 14 rows need OBB_BREAK_NEED_DOWNLOAD to be
// 13. This catches a missing or an extra row, but not two rows in the wrong order.
static_assert(std::size(kTips) == static_cast<size_t>(TipsMessage::OBB_BREAK_NEED_DOWNLOAD) + 1);

VersionUpdateManager& Manager() {
    return VersionUpdateManager::Instance();
}

// Runs the script that decides where assets come from. This must happen before the next scene is loaded.
void RunFirstScript() {
    // An Error from the script is only logged, so LoadStartUpScene() still goes on to load the
    // next scene.
    try {
        QXChunkDefine::scripts().DoFile("System/Start.lua");
    } catch (const Error& error) {
        Debug::LogException(error);
    }
}

// Places OK as the mirror image of Cancel, or in the middle if it is alone. With Cancel at x =
// -120, OK goes to x = 120. Cancel itself is never moved here, so OK's place can be derived from
// it again after a popup with a single button.
void LayOut(Buttons buttons, SceneObject& ok, SceneObject& cancel) {
    if (buttons == Buttons::AsBefore) return;
    const bool hasBoth = buttons == Buttons::Both;
    Vector3 place = (hasBoth ? cancel : ok).transform.localPosition();
    place.x = hasBoth ? -place.x : 0;
    ok.transform.set_localPosition(place);
    cancel.SetActive(hasBoth);
}

}  // namespace

// The paths are relative to this component's object and must match the scene's template.
// RefreshDisplay() tolerates a missing loading label or progress bar, but the other widgets are
// used without a check.
void VersionUpdateScript::OnCreated() {
    GlobalConst::Instance().showPat = showPat;
    Debug::LogFormat("initSdk2 {0}", showPat);
    const SceneObject* const screen = &object();
    m_LoadingLbl = GetComponentInChild<Label>(screen, "Update/Progress/Tips");
    m_CheckingTipsLbl = GetComponentInChild<Label>(screen, "Update/UpdateCheckingTips");
    m_VersionLbl = GetComponentInChild<Label>(screen, "BottomRight/Version");
    m_ProgressBarGo = screen->Find("Update/Progress");
    m_ProgressBar = GetComponentInChild<ProgressBar>(screen, "Update/Progress/BarBack");
    m_TipsGo = screen->Find("PopupUpdateTip");
    m_TipsSureBtn = m_TipsGo->Find("Window/ButtonOK");
    m_TipsCanelBtn = m_TipsGo->Find("Window/ButtonCancel");
    m_TipsLal = GetComponentInChild<Label>(m_TipsGo.get(), "Window/Message");
    m_TimeOut = screen->Find("PopupTimeOut");
    m_NetworkError = screen->Find("PopupNotice");
}

void VersionUpdateScript::OnDestroyed() {
    // The callbacks hold a pointer to this component, so the manager must let go of them before it
    // is gone.
    Manager().set_callbacks({});
}

// Chooses the first step. Without asset bundles there is nothing to update, so it goes directly to
// the next scene. The OBB check comes first only if the component is present and marked as a
// Google package.
void VersionUpdateScript::Init() {
    if (!GlobalConst::Instance().isAssetBundle) return BeginWith(UpdateStepType::LoadStartUpScene);
    BeginWith(obbComp && obbComp->isGooglePackage ? UpdateStepType::CheckOBB : UpdateStepType::CheckAppDataInfo);
}

// Also called directly by CheckVersion, to show an error when the first texts are missing. It may
// run more than once, since both sets of listeners are replaced and not added to.
void VersionUpdateScript::BeginWith(UpdateStepType step) {
    m_TipsGo->SetActive(false);
    ChangeVersionLabel();
    ListenToManager();
    ListenToButtons();
    SDKManager::LoginManager::Instance().SetTouchEnable(true);
    Manager().UpdateStep(step);
    // Comes last, so that OnUpdate() finds the listeners and the first step in place.
    set_enabled(true);
}

// --- steps

void VersionUpdateScript::OnUpdate(const StageTime& time) {
    for (const UpdateStep& step : Manager().GetUpdateStepList()) Perform(step);
    // Follows the steps, so that what they changed in m_display shows in the same frame.
    RefreshDisplay();
}

// Longer work is started as a routine and not awaited, so the display keeps being refreshed
// meanwhile. Such work reports its result by queuing another step or through a callback.
void VersionUpdateScript::Perform(const UpdateStep& step) {
    switch (step.Step) {
        case UpdateStepType::CheckAppDataInfo:
            Manager().CheckAppData();
            break;
        case UpdateStepType::CheckAppResVersionInfo:
            StartRoutine(Manager().CheckAppResVersion());
            break;
        case UpdateStepType::CheckVersionInfo:
            StartRoutine(Manager().CheckUpdateInfo());
            break;
        case UpdateStepType::UpdateVersionFinish:
            StartRoutine(LoadResouces());
            break;
        case UpdateStepType::ChangeVersionLabel:
            ChangeVersionLabel();
            break;
        case UpdateStepType::DownLoad:
            Manager().DownLoadRes();
            break;
        case UpdateStepType::ShowTipsMessage:
            OnUpdateTips(step.Parameter);
            break;
        case UpdateStepType::ChangeProgressBarStae:
            // Nothing to do here, since the bar is shown and hidden through
            // OnChangeProgressBarGoState.
            break;
        case UpdateStepType::CheckNetState:
            CheckBeforDownLoadState();
            break;
        case UpdateStepType::BundleInitError:
            // Reached both when CheckVersion lacks one of its texts and when LoadResouces() can't
            // open a package.
            OnUpdateTips(TipsMessage::AanalysisStreamAssetsInfoFail);
            break;
        case UpdateStepType::LoadStartUpScene:
            StartRoutine(LoadStartUpScene());
            break;
        case UpdateStepType::NetworkRestricted:
            ShowNetworkRestrict();
            break;
        case UpdateStepType::CheckOBB:
            // Init() queues this step only if obbComp is set.
            obbComp->Check();
            break;
    }
}

void VersionUpdateScript::ChangeVersionLabel() {
    m_VersionLbl->set_text(GlobalConst::Instance().GetVersionStr());
}

// Decides between three ways: finish if nothing is missing, ask the player if the download is
// large and there is no Wi-Fi, or download at once. A size equal to the limit already counts as
// large. If the player agrees, AnswerTip() queues the same step DownLoad.
void VersionUpdateScript::CheckBeforDownLoadState() {
    if (!Manager().IsHaveResNeedLoad()) return OnUpdateFinished();
    const bool isLarge = Manager().GetUpdateResSize() >= CHECK_WIFISATE_RES_SIZE;
    if (isLarge && !ThirdPartManager::IsWifi()) return OnUpdateTips(TipsMessage::NotWifi);
    Manager().UpdateStep(UpdateStepType::DownLoad);
}

// Loads the packages "lua", "proto" and "config". First drops all bundles that are still loaded, since an update may
// have replaced them.
Routine VersionUpdateScript::LoadResouces() {
    Loader::CDynamicLoader::Instance().Init();
    if (!Loader::CCommonPath::Instance().IS_DEV()) Loader::CloaderManager::ForgetOldBundles();
    StartupBundles& packages = StartupBundles::Instance();
    const std::pair<const char*, std::unique_ptr<AssetBundle>*> slots[] = {
        {"lua", &packages.luaBundle}, {"proto", &packages.protoBundle}, {"config", &packages.configBundle}};
    // Loads one package after another and stops at the first failure, so the scene is never queued
    // with a package missing. Packages loaded before the failure stay in their slots. A bundle
    // already in a slot is replaced here, whereas NewStartScript keeps it.
    for (const auto& [name, slot] : slots) {
        PackageRequest request(name);
        co_await request.Send();
        if (!request.bundle) {
            // Send() deletes the downloads only if the file can't be read. This also covers a file
            // that was read but isn't a usable bundle, which would otherwise fail again at the
            // next start.
            request.DropIfDownloaded();
            Manager().UpdateStep(UpdateStepType::BundleInitError);
            co_return;
        }
        *slot = std::move(request.bundle);
    }
    Manager().UpdateStep(UpdateStepType::LoadStartUpScene);
}

// The classes are bound before the first script runs, so that the script can use them. Both happen
// while the movie may still be playing, and only the change of scene waits for isHeldBack.
Routine VersionUpdateScript::LoadStartUpScene() {
    m_TimeOut->SetActive(false);
    Routine binding = LuaBinder::Instance().Bind();
    co_await std::move(binding);
    RunFirstScript();
    while (isHeldBack) co_await NextFrame();
    Scenes::Instance().Load(GlobalConst::SCENE_STARTUP);
}

// --- display of the progress

template <class Change>
void VersionUpdateScript::ChangeDisplay(Change change) {
    // The change runs while the lock is held, so it should only set fields and not call
    // ChangeDisplay() again.
    const std::lock_guard guard(m_displayLock);
    change(m_display);
}

// Replaces all callbacks of the manager at once. Those that report progress only write to
// m_display and leave the widgets to RefreshDisplay(), so they don't depend on the thread they are
// called from.
void VersionUpdateScript::ListenToManager() {
    VersionUpdateManager::Callbacks callbacks;
    callbacks.OnDecompressionPeracent = [this](float share) {
        // Scaled so that unpacking ends at 99%: a share of 0.5 gives 0.495 and the text "49.50%".
        const float progress = share * kNearlyDone;
        ShowProgress(progress, Format(GetLanguageTextString("DECOMP"), Format("{0:f2}%", progress * 100)));
    };
    callbacks.OnDownLoadPeracent = [this](int64_t currentSize, int64_t totalSize) {
        // Converts before dividing, since dividing the integers would give 0 until the end: 30 of
        // 40 bytes give 0.75. An unknown or empty total shows 0 and avoids a division by zero.
        ShowProgress(totalSize > 0 ? static_cast<float>(currentSize) / static_cast<float>(totalSize) : 0,
                     Format("{0}：  {1}/{2}", GetLanguageTextString("DOWNLOAD_RES"),
                            Downloader::GetSizeStr(currentSize), Downloader::GetSizeStr(totalSize)));
    };
    callbacks.OnUpdateFinished = [this] { OnUpdateFinished(); };
    callbacks.OnUpdateTips = [this](TipsMessage tip) { OnUpdateTips(tip); };
    callbacks.OnUpdateCheckingTips = [this](const std::string& text) {
        ChangeDisplay([&](Display& display) {
            display.checkingText = text;
            display.showsChecking = true;
        });
    };
    callbacks.OnChangeCheckingTipsState = [this](bool isShown) {
        ChangeDisplay([&](Display& display) { display.showsChecking = isShown; });
    };
    callbacks.OnChangeProgressBarGoState = [this](bool isShown) {
        ChangeDisplay([&](Display& display) { display.showsProgress = isShown; });
    };
    callbacks.OnUnreadableList = [](const std::string& what) { ErrorReports::Instance().Add("myerror", what); };
    Manager().set_callbacks(std::move(callbacks));
    Manager().IsNetworkRestricted = ThirdPartManager::IsNetworkRestricted;
}

void VersionUpdateScript::ShowProgress(float progress, std::string text) {
    ChangeDisplay([&](Display& display) {
        display.progress = progress;
        display.loadingText = std::move(text);
    });
}

// Reached from the manager's callback and also from CheckBeforDownLoadState() when there is
// nothing to download. The bar is made visible here because in the second case it may not have
// been shown yet.
void VersionUpdateScript::OnUpdateFinished() {
    ShowProgress(kNearlyDone, GetLanguageTextString("INIT_SCENE_RES"));
    ChangeDisplay([](Display& display) {
        display.showsChecking = false;
        display.showsProgress = true;
    });
    // Queues the step that starts LoadResouces(), so the loading begins from OnUpdate() and not
    // inside the caller.
    Manager().UpdateStep(UpdateStepType::UpdateVersionFinish);
}

// Copies the latest state to the widgets. Several changes between two frames are not shown one by
// one, only their result is.
void VersionUpdateScript::RefreshDisplay() {
    const std::lock_guard guard(m_displayLock);
    if (m_LoadingLbl) m_LoadingLbl->set_text(m_display.loadingText);
    if (m_ProgressBar) m_ProgressBar->set_value(m_display.progress);
    m_ProgressBarGo->SetActive(m_display.showsProgress);
    m_CheckingTipsLbl->set_text(m_display.checkingText);
    m_CheckingTipsLbl->object().SetActive(m_display.showsChecking);
}

// --- tips: popups that the player must answer

void VersionUpdateScript::ListenToButtons() {
    // Drops the subscriptions of an earlier BeginWith(). Otherwise a single click would be
    // answered twice.
    m_clicks.clear();
    const auto listen = [this](const SceneObject& popup, std::string_view path, auto onClick) {
        // The handler is copied into the subscription, because the parameter is gone when the
        // click arrives.
        m_clicks.push_back(GetComponentInChild<Button>(&popup, path)->onClick.Add([=](SceneObject&) { onClick(); }));
    };
    listen(*m_TipsGo, "Window/ButtonOK", [this] { AnswerTip(true); });
    listen(*m_TipsGo, "Window/ButtonCancel", [this] { AnswerTip(false); });
    listen(*m_TimeOut, "Window/ButtonOK", [this] { m_TimeOut->SetActive(false); });
    listen(*m_NetworkError, "Window/Button", [this] {
        // Repeats only the request for the update's information, not the check of the local data
        // before it.
        StartRoutine(Manager().CheckUpdateInfo());
        m_NetworkError->SetActive(false);
    });
}

// All tips share one popup, so a new tip replaces one that is still unanswered. The message is
// remembered in messageType, from which AnswerTip() finds the row again.
void VersionUpdateScript::OnUpdateTips(TipsMessage tip) {
    const TipForm& form = kTips[static_cast<size_t>(tip)];
    messageType = tip;
    ChangeDisplay([](Display& display) { display.showsChecking = false; });
    m_TipsLal->set_text(GetLanguageTextString(form.textKey));
    LayOut(form.buttons, *m_TipsSureBtn, *m_TipsCanelBtn);
    m_TipsGo->SetActive(true);
}

// Looks up the answer in the row of the tip that was shown last. For example, Cancel on
// VERSION_UPDAGE_FREE gives GoOn, which queues CheckNetState and so continues with the resources.
void VersionUpdateScript::AnswerTip(bool isOk) {
    const TipForm& form = kTips[static_cast<size_t>(messageType)];
    switch (isOk ? form.ok : form.cancel) {
        case Answer::Close:
            break;
        case Answer::Quit:
            // Only sets a flag, so the method still goes on to close the popup.
            World::Instance().wantsToQuit = true;
            break;
        case Answer::CheckAgain:
            // Starts again from the check of the local data, without repeating the OBB check.
            Manager().UpdateStep(UpdateStepType::CheckAppDataInfo);
            break;
        case Answer::OpenStore:
            // Keeps the popup open, since the player may return from the store without the new version.
            return CommonFunction::OpenURL(Manager().BIGVersionDonwLoaderUrl);
        case Answer::GoOn:
            Manager().UpdateStep(UpdateStepType::CheckNetState);
            break;
        case Answer::Download:
            Manager().UpdateStep(UpdateStepType::DownLoad);
            break;
        case Answer::Restart:
            CallPhoneService("Activity", "ReStart");
            break;
    }
    // Reached after every answer except OpenStore, which returns early.
    m_TipsGo->SetActive(false);
}

void VersionUpdateScript::ShowNetworkRestrict() {
    // The text is optional: without this label the popup is still shown, with whatever the
    // template contains.
    if (Label* const text = GetComponentInChild<Label>(m_NetworkError.get(), "Window/Rule/1/1/Label")) {
        text->set_text(GetLanguageTextString("POPUP_NOTICE"));
    }
    m_NetworkError->SetActive(true);
    // The popup is reused, so without this it would open where the player last scrolled to.
    GetComponentInChild<ScrollView>(m_NetworkError.get(), "Window/Rule")->ResetPosition();
}

}  // namespace hc
