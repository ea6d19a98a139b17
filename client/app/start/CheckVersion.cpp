/*
 * Reads the two texts that the start can't do without, the service addresses and the player's
 * language texts, and then hands control to VersionUpdateScript. ReadFirstTexts() awaits both
 * packages, resets what an earlier run in the same process left behind, and starts either the
 * check or its error popup. The intro movie runs beside the check and touches it only through the
 * flag isHeldBack. With isBundleConfig off, neither the texts nor the movie are loaded here.
 */
#include "client/app/start/CheckVersion.h"

#include "base/Debug.h"
#include "client/app/start/PackageRequest.h"
#include "client/app/start/VersionUpdateScript.h"
#include "client/common/ClientStatus.h"
#include "client/common/GameLanguageTextManager.h"
#include "client/common/GameSystemSateManager.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/platform/LoginManager.h"
#include "client/platform/movie/CGPlayer.h"
#include "client/platform/reports/CrashReportService.h"
#include "client/resources/update/VersionUpdateManager.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/ui/SceneManager.h"
#include "client/ui/audio/AudioManager.h"

namespace hc {

void CheckVersion::OnCreated() {
    CrashReportService::Instance();
    m_VersionUpdate = GameUtils::GetComponentInChild<VersionUpdateScript>(&object(), "VersionUpdate");
}

void CheckVersion::OnStarted() {
    // Must be set before VersionUpdateScript::Init(), which reads this flag to choose its first
    // step.
    GlobalConst::Instance().isAssetBundle = isBundleConfig;
    CrashReportService::Instance().SetChannel(GlobalConst::Instance().showPat);
    if (isBundleConfig) {
        StartRoutine(ReadFirstTexts());
    } else {
        m_VersionUpdate->Init();
    }
}

void CheckVersion::OnUpdate(const StageTime& time) {
    AudioManager::Instance().Update();
}

// Calls set_callbacks() first, because that also stops the update's worker thread, which reads the texts.
void CheckVersion::OnDestroyed() {
    VersionUpdateManager::Instance().set_callbacks({});
    GameLanguageTextManager::Instance().unload();
}

Routine CheckVersion::ReadFirstTexts() {
    VersionUpdateManager::Instance().CompleteInterruptedUpdate();
    std::optional<std::string> serverConfig;
    std::optional<std::string> texts;
    const std::string serverPackage = "serverconfig";
    const std::string textPackage = "conststring_" + LanguageConfig::getLanguage();
    co_await LoadTextPackage(serverPackage, serverConfig);
    co_await LoadTextPackage(textPackage, texts);

    GlobalConst& global = GlobalConst::Instance();
    // Addresses that are already in GlobalConst win over those from the package. The package must
    // still load, because otherwise InitUrl() isn't called and the start ends in the error popup.
    if (serverConfig) global.InitUrl(global.serverConfig.empty() ? *serverConfig : global.serverConfig);
    if (texts) GameLanguageTextManager::Instance().load(*texts);
    // Runs before the version check is started in either branch, so that the check doesn't begin
    // with the state of an earlier run.
    ForgetEarlierRun();
    if (serverConfig && texts) {
        m_VersionUpdate->Init();
        StartRoutine(ShowMovie());
    } else {
        m_VersionUpdate->BeginWith(UpdateStepType::BundleInitError);
    }
}

// The name serves both as the package's name and as the name of the text inside it. At most two
// copies are tried: if the downloaded one fails, UseProgramsCopy() switches the address and
// returns true, and after a second failure it returns false and `text` stays empty. The caller
// must keep `text` alive until the routine ends, which awaiting it ensures.
Routine CheckVersion::LoadTextPackage(std::string name, std::optional<std::string>& text) {
    PackageRequest request(name);
    do {
        co_await request.Send();
        if (const auto asset = request.bundle ? request.bundle->LoadText(name) : nullptr) {
            text = asset->text;
            co_return;
        }
        Debug::LogErrorFormat("OnStartAsyncLoadResource => {0} == null:  {1}  realPath: {2}",
                              request.bundle ? "tAssets" : "assetBundle", request.address, name);
        // If a downloaded package is damaged, the version check that follows downloads the updates again, but only once
        // for the same damage (VersionUpdateManager::RepairAtNextStart).
    } while (request.UseProgramsCopy());
}

// The version check continues behind the movie. Only the next scene waits for the movie's end.
Routine CheckVersion::ShowMovie() {
    // Without this object the routine ends before isHeldBack is set, so the next scene isn't
    // delayed.
    SceneObject* const screen = object().Find("StartMovie");
    if (!screen) co_return;
    screen->SetActive(true);
    CGPlayer& movie = *screen->GetComponent<CGPlayer>();
    m_VersionUpdate->isHeldBack = true;
    movie.onCGOver = [this] { m_VersionUpdate->isHeldBack = false; };
    while (!movie.hasReadSettings()) co_await NextFrame();
    // If there is nothing to play, goes straight to the end of the movie, since LoadStartUpScene()
    // waits for as long as isHeldBack is set.
    movie.PlayCGEnabled() && movie.hasMovie() ? movie.PlayCG() : movie.OnCGOver();
}

void CheckVersion::ForgetEarlierRun() {
    ClientStatus& status = ClientStatus::Instance();
    // Stores the calling thread as the main thread, so this method must run there.
    status.mainThreadID = std::this_thread::get_id();
    GameSystemSateManager& states = GameSystemSateManager::Instance();
    // Clears the listeners before the state changes, so that handlers from the earlier run aren't
    // called for the change below.
    states.OnGameSystemSateChange.Clear();
    states.set_GameState(GameSystemSate::GAME_STATE_CHECK);
    SDKManager::LoginManager::Instance();
    status.IsApplicationRestart = false;
    // Destroys SceneManager, because it missed the loading of this scene and would take the previous one for the
    // current one.
    if (SceneManager* const scenes = SceneManager::Existing()) scenes->Destroy();
    if (LuaScriptMgr* const host = LuaScriptMgr::Instance()) {
        host->Destroy();
        QXChunkDefine::set_scripts(nullptr);
    }
}

}  // namespace hc
