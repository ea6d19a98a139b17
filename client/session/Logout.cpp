/*
 * Calls the scripts' entry points when a player enters or leaves the game, and on leaving clears
 * what the client holds of him. Logout() starts with the session and the packs to send, goes on to
 * message queues, invitations, preferences and account, and calls the scripts last.
 */
#include "client/session/Logout.h"

#include "base/Debug.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/MainPlayer.h"
#include "client/net/SocketTCP.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/NetworkManager.h"
#include "client/session/handlers/AppointMsgHandle.h"
#include "client/session/handlers/PlatMsgHandler.h"
#include "client/session/handlers/RoomInvitations.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/Guarded.h"

namespace hc::CommonFunction {

namespace {

// Looks the function up anew at each call. Without a table of globals it returns silently, while a
// missing function is logged as an error.
void CallEntry(std::string_view name) {
    const LuaTable globals = ScriptTable("_G");
    if (!globals) return;
    if (const LuaFunction entry = globals[name].function()) {
        Guarded([&] { entry.Call(); });
    } else {
        Debug::LogErrorFormat(
            "Cant find Global LuaFunction {0}!Check whether its required in common.lua  and file exists!", name);
    }
}

}  // namespace

void EnterGame() {
    CallEntry("LuaEnterGame");
}

void Logout() {
    PlatNetwork::Instance().ClearSession();
    SocketTCP::ClearSendPacks();
    ResendPack::Clear();
    MatchMsgCenter::Instance().OnLogout();
    AppointMsgHandle::Instance().appointorQueue.clear();
    AppointMsgHandle::Instance().overMatchMsgQueue.clear();
    // The invitations belong to the manager's handler, so without a manager there are none to
    // clear.
    if (const NetworkManager* const network = NetworkManager::Current())
        network->m_platMsgHandler().invitations().Clear();
    Guarded(CustomPlayerPrefs::Reset);
    MainPlayer::Instance().OnLogout();
    CallEntry("Logout");
}

}  // namespace hc::CommonFunction
