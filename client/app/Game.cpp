#include "client/app/Game.h"

#include "base/AutosavedFile.h"
#include "base/Debug.h"
#include "base/Files.h"
#include "base/Text.h"
#include "client/app/DescribeClient.h"
#include "client/app/GameSystem.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/LoggerCoreAdapter.h"
#include "client/common/ServerTime.h"
#include "client/common/TagDef.h"
#include "client/platform/Credentials.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/reports/ErrorReports.h"
#include "client/resources/PackagedResources.h"
#include "stage/device/Device.h"
#include "stage/device/ScriptedPhone.h"
#include "stage/objects/World.h"
#include "stage/play/Preferences.h"
#include "stage/play/Scenes.h"
#include "stage/text/Font.h"

namespace hc {

namespace {

void PrepareDevice(const GameOptions& options) {
    Device& device = Device::Instance();
    if (!options.home.empty()) device.set_folder(options.home);
    if (!options.language.empty()) device.set_language(options.language == "cn" ? "zh-CN" : options.language);
    // The device's id identifies a guest's account. It is kept in two files, so that losing one of them doesn't lose
    // the account.
    constexpr std::string_view kDeviceKey = "DeviceId";
    Preferences& settings = Preferences::Instance();
    settings.Open(device.folder() / "preferences.txt");
    device.RestoreId(settings.GetText(kDeviceKey));
    settings.SetText(kDeviceKey, device.id());
}

void PrepareStage() {
    TagDef::Define();
    DescribeClient();
    Fonts::Instance().AddFolder(ProgramFolder() / "../fonts");
    PackagedResources::Instance().folder();  // called only to open the package of resources
    // Scripts use the indices of these scenes, so their order must stay.
    for (const std::string_view scene :
         {GlobalConst::SCENE_CHECKVERSION, GlobalConst::SCENE_STARTUP, GlobalConst::SCENE_HALL,
          GlobalConst::SCENE_MATCH, GlobalConst::SCENE_WELCOME}) {
        Scenes::Instance().names.emplace_back(scene);
    }
}

// Creates the simulated phone. A computer has no app stores and no social networks, so the script "config/Phone"
// defines their responses. With `hasOtherPlayers`, the account names contain the first characters of the device's id,
// so that they are unique.
std::unique_ptr<IPhoneServices> MakePhone(bool hasOtherPlayers) {
    const auto script = PackagedResources::Instance().Load("config/Phone").As<TextAsset>();
    if (!script) return nullptr;
    Debug::Log("No phone is installed, so its services are simulated, and purchases cost nothing.");
    Device& device = Device::Instance();
    const std::string text =
        ReplaceAll(script->text, "{player}", hasOtherPlayers ? "-" + device.id().substr(0, 8) : "");
    return std::make_unique<ScriptedPhone>(text, device.folder() / "phone.xml");
}

}  // namespace

Game::Game(const GameOptions& options) {
    // Collects errors from now on. EngineFramework installs the adapter again for developers, who read the whole log.
    LoggerCoreAdapter::Install(false);
    ErrorReports::Instance();
    // Other threads read ClientStatus and ServerTime, so these are created first and destroyed last.
    ClientStatus::Instance().isDeveloper = options.isDeveloper;
    ServerTime::Instance();
    GameSystem::Instance().matchVersion = options.version;

    PrepareDevice(options);
    PrepareStage();
    PackagedResources::Instance().set_streamingFolder(options.bundles);
    GlobalConst::Instance().serverConfig = options.serverConfig;
    if (!PhoneBridge::Instance().phone) {
        m_phone = MakePhone(options.hasOtherPlayers);
        PhoneBridge::Instance().phone = m_phone.get();
    }
    Credentials::Instance().keyring = options.keyring;
    // Reads the password of the last login now, so that the keyring has answered by the time the login screen needs it.
    const std::string last = LoginIDManager::GetLastLoginAccount();
    if (!last.empty() && last != Device::Instance().id()) LoginIDManager::GetLastLoginPassword();
    Scenes::Instance().Load(options.firstScene);
}

Game::~Game() {
    try {
        World::Instance().quitting();
        AutosavedFiles::Instance().Save();
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("While quitting: {0}", exception.what());
    }
    // Destroys the world first, since its components may use any singleton when they are destroyed.
    World::Destroy();
    DestroySingletons();
    LoggerCoreAdapter::Uninstall();
}

}  // namespace hc
