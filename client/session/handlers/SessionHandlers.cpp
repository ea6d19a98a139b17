#include "base/Debug.h"
#include "client/common/Texts.h"
#include "client/session/NetworkManager.h"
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
    const bool isPlain = result == SUCCESS || (result >= NEED_TO_LOGOUT_IMMEDIATELY_CHANGE_CASH &&
                                               result <= NEED_TO_LOGOUT_IMMEDIATELY_INITACCOUNT);
    if (isPlain && type != LOGOUT_HEARTBEAT && type != LOGOUT_REPEATED_LOGIN && type != LOGOUT_GAME_READY_TIMEOUT) {
        return network.ReturnToLogin();
    }
    if (type != LOGOUT_HEARTBEAT) {
        network.Exit();
        network.onThrownOut();
    }
    if (result == LOGIN_ANOTHER_PLAYER || result == KICK_OFFLINE) {
        network.DisconnectPrompt(CommonFunction::GetConstString("KICK_OFFLINE"));
    } else if (result == ERROR_CHEAT) {
        network.DisconnectPrompt(CommonFunction::GetConstString("KICK_CHEAT"));
    } else if (type == LOGOUT_HEARTBEAT) {
        network.MendLine();
    } else if (type == LOGOUT_REPEATED_LOGIN) {
        network.PlayerGoOutEvent();
    }
}

}  // namespace hc::Handlers
