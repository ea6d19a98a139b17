/*
 * Decides what happens when the platform ends the session. Depending on the result and type, the
 * client reconnects, ends the line with a reason, or returns to the login screen and shows the
 * reason there.
 */
#include "base/Debug.h"
#include "client/session/NetworkManager.h"
#include "client/session/Prompts.h"
#include "client/session/handlers/Handlers.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Enums.h"

namespace hc::Handlers {

void Take(const msg::LogoutResp& message) {
    using enum msg::ErrorID;
    using enum msg::LogoutType;
    const auto result = static_cast<msg::ErrorID>(message.result);
    const auto type = static_cast<msg::LogoutType>(message.type);
    Debug::LogFormat("LogoutRespHandle(Plat), result:{0} type:{1}", result, type);

    NetworkManager& network = *NetworkManager::Current();
    // The range includes both ends and relies on the numeric order of ErrorID.
    const bool isPlain = result == SUCCESS || (result >= NEED_TO_LOGOUT_IMMEDIATELY_CHANGE_CASH &&
                                               result <= NEED_TO_LOGOUT_IMMEDIATELY_INITACCOUNT);
    const bool hasOwnWords = result == LOGIN_ANOTHER_PLAYER || result == KICK_OFFLINE || result == ERROR_CHEAT;
    if (type == LOGOUT_HEARTBEAT && !hasOwnWords) return network.ReconnectToPS();

    // Fires for both remaining outcomes, before either begins, but not for a reconnect.
    network.onForcedLogout();
    // SUCCESS with LOGOUT_REPEATED_LOGIN takes its words from the type, yet still ends the line
    // below instead of returning to the login screen here.
    const bool goesByType = isPlain || (type == LOGOUT_REPEATED_LOGIN && !hasOwnWords);
    const DisconnectReason end = goesByType ? DisconnectReason::Of(type) : DisconnectReason::Of(result);
    if (!isPlain || type == LOGOUT_REPEATED_LOGIN || type == LOGOUT_GAME_READY_TIMEOUT) return network.line().End(end);
    // The player returns to the login screen immediately, and a message box shows him the reason there.
    network.ReturnToLogin();
    Prompts::ShowOverAll(end.words);
}

}  // namespace hc::Handlers
