#include "client/app/EngineFramework.h"

#include <algorithm>

#include "base/AutosavedFile.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/MainPlayer.h"
#include "client/app/ClientConfigCustomizer.h"
#include "client/app/GameMatchFactoryEx.h"
#include "client/app/GameSystem.h"
#include "client/app/Wiring.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/LogManager.h"
#include "client/common/LoggerCoreAdapter.h"
#include "client/common/Scheduler.h"
#include "client/common/ServerTime.h"
#include "client/common/Texts.h"
#include "client/common/Util.h"
#include "client/debug/DebuggerEx.h"
#include "client/debug/DeveloperTools.h"
#include "client/hallui/login/AnnouncementManager.h"
#include "client/hud/loading/UIMatchLoading.h"
#include "client/net/NetworkProfiler.h"
#include "client/platform/LoginManager.h"
#include "client/platform/voice/HollinVoice.h"
#include "client/platform/voice/YaYaYunVoiceManager.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/loader/CloaderManager.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "client/script/LuaMgr.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/LimitLogin.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/Popups.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/AudioManager.h"
#include "client/views/MatchView.h"
#include "stage/play/Scenes.h"
#include "stage/render/Assets.h"

namespace hc {

namespace {

// If the application was in the background for longer than this, the servers have dropped the session.
constexpr std::chrono::minutes kLongestPause(10);

// The frame rate that a match needs while it loads, because it loads one part in each frame.
constexpr float kLoadingFrames = 30;

// Returns whether a match is still loading its parts. The loading screen stays open for longer, until the match runs.
bool IsLoadingMatch() {
    const MatchView* const view = MatchView::Current();
    if (!view || !view->matchLoading) return false;
    const auto* const screen = view->matchLoading->GetComponent<UIMatchLoading>();
    return screen && screen->step() < LoadingStep::eLoadedUI;
}

// Logs the step that begins, so that the log shows how far the start has come.
void Starting(std::string_view step) {
    Debug::LogFormat("Starting: {0}", step);
}

// Runs a step of quitting. An exception is only logged, so that the later steps still save the player's data.
template <class Work>
void Quitting(std::string_view step, Work work) {
    Debug::LogFormat("Quitting: {0}", step);
    CatchAndLog(work);
}

}  // namespace

EngineFramework::EngineFramework() = default;
EngineFramework::~EngineFramework() = default;

void EngineFramework::OnCreated() {
    Starting("main thread");
    ClientStatus::Instance().mainThreadID = std::this_thread::get_id();

    Starting("server configuration");
    ReadServerConfig();

    Starting("log level");
    IMLog::LogManager::Instance().logLevel = IMLog::LogManager::kErrors;

    Starting("login limiter");
    LimitLogin::Instance().Init();

    Starting("frame object");
    World& world = World::Instance();
    object().SetParent(&world.systemRoot());
    GameSystem::Instance().mEngineFramework = this;
    m_subscriptions.push_back(world.paused.Add([this](bool pause) { OnApplicationPause(pause); }));
    m_subscriptions.push_back(world.quitting.Add([this] { OnApplicationQuit(); }));
    m_subscriptions.push_back(Scenes::Instance().loaded.Add(
        [this](const std::string& scene, SceneMode) { OnLevelWasLoaded(Scenes::Instance().IndexOf(scene)); }));

    Starting("log adapter and debug drawer");
    StartDebugging();

    Starting("object pools");
    ObjectPoolManager::Instance().init();

    Starting("tables");
    m_tableCustomizer = std::make_unique<ClientConfigCustomizer>();
    ConfigManager::Instance().Initialize(*m_tableCustomizer);
    // Computes the match version at each start, since an update may have changed the tables.
    const auto& version = GameSystem::Instance().matchVersion;
    ClientStatus::Instance().svnVersion = version ? version(*m_tableCustomizer) : 0;

    Starting("game system");
    GameSystem::Instance().Start();

    Starting("match factory");
    GameMatchFactory::Install(std::make_unique<GameMatchFactoryEx>());

    Starting("login manager");
    SDKManager::LoginManager::Instance();
    AnnouncementManager::Instance();

    Starting("wiring");
    Wire(m_subscriptions);

    Debug::LogWarningFormat("Application.persistentDataPath:{0}", GlobalConst::PersistentDataPath().string());
}

void EngineFramework::ReadServerConfig() {
    GlobalConst& global = GlobalConst::Instance();
    if (!global.hasUrls() && !global.serverConfig.empty()) global.InitUrl(global.serverConfig);
    if (!Loader::CCommonPath::Instance().IS_DEV()) {
        object().AddComponent<Loader::CloaderManager>();
    } else if (!global.hasUrls()) {
        const auto packaged = PackagedResources::Instance().Load("url/serverconfig").As<TextAsset>();
        global.InitUrl(packaged ? packaged->text : "");
    }
}

void EngineFramework::StartDebugging() {
    const bool isDeveloper = ClientStatus::Instance().isDeveloper;
    LoggerCoreAdapter::Install(isDeveloper);
    m_debugger = std::make_unique<DebuggerEx>();
    if (isDeveloper) m_developerTools = SceneObject::Create("Developer tools").AddComponent<DeveloperTools>();
}

void EngineFramework::StopDebugging() {
    if (m_developerTools) m_developerTools->object().DestroyNow();
    m_debugger.reset();
}

void EngineFramework::OnStarted() {
    SDKManager::LoginManager::Instance().SetTouchEnable(true);
    ClientStatus::Instance().IsSanBoxPay = false;

    const GlobalConst& global = GlobalConst::Instance();
    YaYaYunVoiceManager& voice = YaYaYunVoiceManager::Instance();
    if (!voice.init) voice.InitSDK(global.YAYAYUN_SDK_APPID, global.YAYAYUN_SDK__VOICEMODE);
}

// Needs no `try`: an exception skips only the rest of this frame's update, and the caller (Component::Call) logs it.
void EngineFramework::OnUpdate(const StageTime& time) {
    ClientStatus::Instance().isMinimised = World::Instance().isMinimised;
    ConfigManager::Instance().Update();
    World::Instance().isUncapped = ConfigManager::Instance().IsParsing() || IsLoadingTooSlowly(time);
    GameSystem::Instance().Update(time);
    Scheduler::Instance().Update();
    LimitLogin::Instance().OnUpdate();
    SaveChanges();
}

// Returns whether a match loads too slowly, because there are fewer than kLoadingFrames frames a second. The caller
// then sets World::isUncapped: frames no longer wait for the display, and most of them aren't drawn.
bool EngineFramework::IsLoadingTooSlowly(const StageTime& time) {
    if (!IsLoadingMatch()) {
        m_missingFrames = 0;
        return false;
    }
    m_missingFrames = std::max(m_missingFrames + static_cast<float>(time.realDelta) * kLoadingFrames - 1, 0.0f);
    return m_missingFrames > 1;
}

// Saves changed files. If the disk refuses them, the game continues with the data in memory, and a popup asks the
// player to free some space before he quits. He must confirm the popup, since a passing message would vanish with the
// next scene. During a match the popup is hidden.
void EngineFramework::SaveChanges() {
    AutosavedFiles& files = AutosavedFiles::Instance();
    files.Update();
    if (!files.hasSaveError()) {
        m_wasSaveErrorShown = false;
        return m_saveErrorPopup.Close();
    }
    const UIManager* const screens = UIManager::Current();
    const bool canTell = screens && screens->m_uiRootBasePanel && !ClientStatus::Instance().isInMatch();
    if (!canTell) return m_saveErrorPopup.Hide();
    if (std::exchange(m_wasSaveErrorShown, true)) return m_saveErrorPopup.Keep();
    m_saveErrorPopup.Open(
        {.words = CommonFunction::GetConstString("DISK_REFUSES"), .onOK = [this] { m_saveErrorPopup.Close(); }});
}

void EngineFramework::OnLateUpdate(const StageTime& time) {
    try {
        GameSystem::Instance().LateUpdate(time);
    } catch (const std::exception& exception) {
        HandleException(exception);
    }
}

void EngineFramework::OnFixedStep(const StageTime& time) {
    GameSystem::Instance().FixedUpdate(time);
}

void EngineFramework::OnLevelWasLoaded(int level) {
    Scheduler::Instance().ClearUpdator();
    GameSystem::Instance().OnLevelWasLoaded(level);
}

void EngineFramework::OnApplicationPause(bool pause) {
    Debug::LogFormat("OnApplicationPause:{0} unscaledDeltaTime:{1}", pause, World::Instance().time().realDelta);
    ClientStatus& status = ClientStatus::Instance();
    status.appPaused = pause;
    if (pause) status.AppPauseTime = ServerTime::Instance().mTime();
    if (pause) AutosavedFiles::Instance().Save();  // phones often end a paused program without notice
    if (!pause) UIManager::Current()->AdaptiveUI();
    SDKManager::LoginManager::Instance().OnApplicationPause(pause);
    HollinVoiceMgr::Instance().PauseVoiceEngine(pause);

    if (pause) {
        pauseTime = Clock::Now();
    } else if (Clock::Now() - pauseTime > kLongestPause) {
        NetworkManager::Current()->line().End(DisconnectReason::Of("OUT_OF_SESSION"));
        Debug::Log("pause more than 10 min! show \"OUT_OF_SESSION\"");
    }
}

void EngineFramework::OnApplicationQuit() {
    ClientStatus::Instance().IsApplicationExit = true;
    Quitting("guide", [] {
        if (GuideSystem* const guide = GuideSystem::Existing()) guide->CloseHandle();
    });
    Quitting("heartbeats, login limiter and voice", [] {
        NetworkProfiler::Instance().Destroy();
        LimitLogin::Instance().OnApplicationQuit();
        HollinVoiceManager::QuitRoom();
    });
    Quitting("threads", [] { NetworkManager::Current()->StopVirtualServer(); });
    Quitting("game system", [] { GameSystem::Instance().Exit(); });
    Quitting("preferences", CustomPlayerPrefs::Reset);

    Debug::Log("Game quits normally.");
    Util::SaveWrapList();
}

void EngineFramework::OnDestroyed() {
    m_subscriptions.clear();
    if (MainPlayer* account = MainPlayer::Existing()) account->Uninitialize();
    AnnouncementManager::Destroy();
    AudioManager::Destroy();
    LimitLogin::Destroy();
    GameSystem::Instance().Destroy();
    GameMatchFactory::Install(nullptr);
    ConfigManager::Destroy();  // after the game system, since a match has pointers to rows of the tables
    LuaMgr::Destroy();
    Assets::Instance().ForgetUnused();
    Scheduler::Instance().ClearAll();
    StopDebugging();
}

void EngineFramework::TriggerObjectTranslatorClear() {
    mLuaGCTriggerThreshold = (mLuaGCTriggerThreshold + 1) % 4;
    if (mLuaGCTriggerThreshold == 0) Assets::Instance().ForgetUnused();
    if (mLuaGCTriggerThreshold == 2 && LuaScriptMgr::Instance()) LuaScriptMgr::Instance()->LuaGC();
}

void EngineFramework::HandleException(const std::exception& exception) {
    Debug::LogErrorFormat("{0}\n{1}", exception.what(), BareTypeName(typeid(exception)));
}

std::string EngineFramework::GetConnType(int type) {
    constexpr std::array kNames = {"unkonw", "tcp", "udp"};
    return type >= 0 && type < std::ssize(kNames) ? kNames[type] : std::to_string(type);
}

}  // namespace hc
