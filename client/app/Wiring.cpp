/*
 * Joins modules that don't call each other directly: events of the login, the session and the
 * tables get handlers from the guide, the voice chat, the statistics and the screens. Wire()
 * appends each Subscription to the caller's vector. Client, NetworkManager and the PushConfig
 * table must exist before the call, because their events are subscribed to at once.
 * GameSystem::Start() creates a new Client and NetworkManager, so Wire() must run again after it.
 */
#include "client/app/Wiring.h"

#include "client/account/MainPlayer.h"
#include "client/app/EngineFramework.h"
#include "client/app/MatchPresenter.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/hallui/login/UILoading.h"
#include "client/platform/LoginManager.h"
#include "client/platform/PushConfig.h"
#include "client/platform/ThirdPartManager.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/platform/voice/HollinVoice.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "client/ui/SceneManager.h"
#include "matchcore/config/ActionEventHandler.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

// Returns to the version check. Destroys EngineFramework and all that it has started; the scene "Startup" creates them
// again.
void ReturnCheckVersion() {
    EngineFramework::Instance().Destroy();
    // While this is set, SceneProc::OnUpdate() doesn't look for a team upgrade.
    ClientStatus::Instance().IsApplicationRestart = true;
    Scenes::Instance().Load(GlobalConst::SCENE_CHECKVERSION);
}

void ScheduleNotifications(UILoading& screen) {
    // The lambda below captures the table itself, not this local name, so it may run after this
    // function has returned, as long as the table exists. SetConfigForPhoneSys() is called right
    // here, and only its result is handed to the screen.
    PushConfig& reminders = *ConfigManager::GetConfig<PushConfig>();
    screen.RegisterEvent(
        reminders.SetConfigForPhoneSys(), [&reminders] { return reminders.ProcessOver(); },
        reminders.GetPushConfigFrameCount());
}

void WireLogin(std::vector<Subscription>& connections) {
    SDKManager::LoginManager& login = SDKManager::LoginManager::Instance();
    connections.push_back(login.onUpdateWanted.Add(ReturnCheckVersion));
    connections.push_back(UILoading::Events::Instance().onTablesRead.Add(ScheduleNotifications));
    connections.push_back(login.onLoginCancelled.Add(CommonFunction::Logout));
}

void WireSession(std::vector<Subscription>& connections) {
    // The Client receives ownership of the presenter, which creates a view for each match that
    // begins.
    Client::Current()->set_presenter(std::make_unique<MatchPresenter>());
    connections.push_back(PlatNetwork::Instance().onLoginPlatSrvSuccess.Add(
        [] { SDKManager::LoginManager::Instance().OnLoginPlatServerSuccess(); }));
    // The handler asks for the current NetworkManager when the event fires, not when it is
    // subscribed, so one must exist at that time.
    connections.push_back(SceneManager::Instance().onSwitchLoadingClosed.Add([] {
        // The connection is closed if the player was sent back to the login while the loading screen was open. Then he
        // isn't in the game.
        NetworkManager& network = *NetworkManager::Current();
        if (network.line().state() != LineState::closed) network.CurrentGameState = NetworkGameState::InGame;
    }));
}

void WireGuide(std::vector<Subscription>& connections) {
    connections.push_back(PlatNetwork::Instance().onEnteringGame.Add([] { GuideSystem::Instance().Init(); }));
    // This event and the next belong to the present NetworkManager and Client objects, not to a
    // singleton that outlives them.
    connections.push_back(
        NetworkManager::Current()->onLeavingGame.Add([] { GuideSystem::Instance().OnLeavingGame(); }));
    connections.push_back(
        Client::Current()->onMatchSceneLoaded.Add([](int level) { GuideSystem::Instance().OnLevelWasLoaded(level); }));
}

void WireServices(std::vector<Subscription>& connections) {
    // A plain pointer to a singleton, not a subscription: releasing the connections doesn't reset
    // it.
    MainPlayer::Instance().publisher = &ThirdPartManager::Instance();
    connections.push_back(
        ConfigManager::Instance().TryGetConfig<PushConfig>()->onSetPush.Add(ThirdPartManager::SetPush));
    connections.push_back(PlatNetwork::Instance().onEnteringHall.Add(
        [] { SDKManager::UmengSdk::Instance().Reach("enter_hallScene", "enter_loginScene", "loginToHallTime"); }));
    // Leaving the game ends both the voice room and the statistics' sign-on. A forced logout has
    // its own event, handled below with another function for the voice room.
    connections.push_back(NetworkManager::Current()->onLeavingGame.Add([] {
        HollinVoiceManager::QuitRoom();
        SDKManager::UmengSdk::Instance().signOff();
    }));
    connections.push_back(
        NetworkManager::Current()->onForcedLogout.Add([] { HollinVoiceStaticMgr::QuitRoomOnException(true); }));
}

}  // namespace

void Wire(std::vector<Subscription>& connections) {
    // The match engine's module gets its texts through these two functions, and so needn't include
    // the client's. They are assigned rather than added, so a second call of Wire() replaces them
    // and doesn't double them.
    MatchMsg::languageText = CommonFunction::GetConstString;
    ActionEventHandler::Instance().handlerConstString = CommonFunction::GetConstString;
    WireLogin(connections);
    WireSession(connections);
    WireGuide(connections);
    WireServices(connections);
}

}  // namespace hc
