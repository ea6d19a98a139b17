#include "client/session/LogoutSequence.h"

#include "base/Debug.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/net/SocketTCP.h"
#include "client/platform/LoginManager.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/handlers/AppointMsgHandle.h"
#include "client/session/handlers/PlatMsgHandler.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/SceneLoading.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIManager.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

bool IsAtLogin() {
    return Scenes::Instance().active() == GlobalConst::SCENE_STARTUP &&
           ClientStatus::Instance().curClientState == ClientState::login;
}

void CallEntry(std::string_view name) {
    const LuaTable globals = ScriptTable("_G");
    if (!globals) return;
    if (const LuaFunction entry = globals[name].function()) {
        CatchAndLog([&] { entry.Call(); });
    } else {
        Debug::LogErrorFormat(
            "Cant find Global LuaFunction {0}!Check whether its required in common.lua  and file exists!", name);
    }
}

void EndMatch() {
    Client& client = *Client::Current();
    client.set_pause(false);
    client.timeScale = 1;
    client.Reset();
}

void ClearScreens() {
    UIManager& screens = *UIManager::Current();
    screens.ClearPopups();
    screens.DestroyBasePanelObjects();
    screens.showTeamUpgrade = false;
}

// Cancels the screens that scripts have scheduled to open. Otherwise they would open in the next player's hall.
void ForgetScreensToCome() {
    CallScript("RoomByTypeCtrl.CloseRoom");
    const LuaTable scene = ScriptTable("Scene");
    for (const char* const key : {"targetUI", "subID", "params"}) scene.Set(key, nullptr);
}

// Clears the login. This raises onLoginCancelled, which calls CommonFunction::Logout().
void CancelLogin() {
    SDKManager::LoginManager::Instance().CancelLogin();
}

}  // namespace

void LogoutSequence::Begin(LogoutTarget target) {
    const bool isLeaving = !m_leaving.done();
    // If both targets are requested, ToChoiceOfAccount takes precedence: with ToLogin, the player would get back into
    // the account that he has just lost.
    if (!isLeaving || target == LogoutTarget::ToChoiceOfAccount) m_target = target;
    if (isLeaving) return;

    m_network.onLeavingGame();
    m_network.line().Close();
    PlatNetwork::Instance().ClearSession();
    if (!IsAtLogin()) {
        SceneLoading::Show();
        m_leaving = Scheduler::Instance().StartRoutine(Leave());
    } else if (target == LogoutTarget::ToChoiceOfAccount) {
        CancelLogin();
    }
}

Routine LogoutSequence::Leave() {
    // Waits until the end of the frame, because the caller may belong to one of the screens that are destroyed below.
    co_await EndOfFrame();
    m_network.Exit();
    // Even if a step fails, the others must run, so that the player gets out.
    for (void (*const step)() : {EndMatch, ClearScreens, ForgetScreensToCome,
                                 m_target == LogoutTarget::ToLogin ? CommonFunction::Logout : CancelLogin}) {
        CatchAndLog(step);
    }
    m_network.CurrentGameState = NetworkGameState::Loging;
    SceneManager::Instance().GoTo(GlobalConst::SCENE_STARTUP);
}

void CommonFunction::EnterGame() {
    CallEntry("LuaEnterGame");
}

void CommonFunction::Logout() {
    PlatNetwork::Instance().ClearSession();
    SocketTCP::ClearSendPacks();
    ResendPack::Clear();
    MatchMsgCenter::Instance().OnLogout();
    AppointMsgHandle::Instance().appointorQueue.clear();
    AppointMsgHandle::Instance().overMatchMsgQueue.clear();
    if (NetworkManager* const network = NetworkManager::Current()) {
        network->CloseLoginConn();  // the player may still be in the login server's queue
        network->m_platMsgHandler().OnLogout();
    }
    CatchAndLog(CustomPlayerPrefs::Reset);
    MainPlayer::Instance().OnLogout();
    CallEntry("Logout");
}

}  // namespace hc
