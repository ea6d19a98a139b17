/*
 * Keeps the address of the login server and sends it the request to verify the account.
 * SetServerIp() has to supply the address before ConnectToLS() can open a connection, over which
 * VerifyCDKeyReq() then sends. The request combines the credential from LoginManager with data
 * about the device, the carrier and the versions.
 */
#include "client/session/login/LoginNetwork.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/ServerManager.h"
#include "client/common/GlobalConst.h"
#include "client/net/NetworkConn.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/LoginManager.h"
#include "client/platform/ThirdPartManager.h"
#include "client/platform/privileges/PlatformPrivilegeManager.h"
#include "client/session/NetworkManager.h"
#include "schema/msg/Login.h"
#include "stage/device/Device.h"

namespace hc {

void LoginNetwork::SetServerIp(std::string_view address) {
    if (address.empty()) return;
    const auto parts = Split(address, ':');
    const auto port = parts.size() > 1 ? ParseNumber<uint16_t>(parts[1]) : std::nullopt;
    // Thrown before either member is assigned, so a bad text leaves the previous address intact.
    // "host:7000" gives "host" and 7000; a lone "host" ends here.
    if (!port) throw FormatError(Format("The address \"{0}\" has no port.", address));
    serverIp = parts[0];
    serverPort = *port;
}

void LoginNetwork::ConnectToLS() {
    if (!GlobalConst::Instance().IS_NETWORKING || serverIp.empty() || serverPort == 0) return;
    NetworkManager::Current()->ConnectToLS(serverIp, serverPort);
}

bool LoginNetwork::VerifyCDKeyReq() {
    Debug::Log("-------------VerifyCDKeyReq");
    if (!ServerManager::Instance().CurrentChooseArea) {
        Debug::LogError("Fail to find server info by id");
        return false;
    }
    const auto& login = SDKManager::LoginManager::Instance();
    const GlobalConst& global = GlobalConst::Instance();
    const bool isOfAStore = global.showPat != SDKDefine::ShowPat::NORMAL;
    const auto& privileges = PlatformPrivilegeManager::Instance();
    const std::string mobileOper = ThirdPartManager::GetMobileOper();
    // The text holds carrier and network, joined by an underscore: "a_b" gives "a" and "b". If
    // there is no underscore, the same text is sent for both.
    const auto carrierAndNetwork = Split(mobileOper, '_');
    // The privilege is sent only if it belongs to this open id. auth_type and is_regist are never
    // both 1, because one needs a store's build and the other excludes it.
    const msg::VerifyCDKey request{
        .open_id = login.open_id,
        .channel_id = static_cast<uint32_t>(login.channel_id),
        .platfrom_id = static_cast<uint32_t>(login.GetPlatId()),
        .access_token = login.accessToken,
        .login_channel = static_cast<uint32_t>(login.GetChannelId()),
        .login_privilege = login.open_id == privileges.OpenID ? privileges.LoginPrivilege() : 0,
        .game_ver = global.GetGameServiceValidateGameVersionCode(),
        .res_ver = global.GetsGameServiceValidateResVersionCode(),
        .mac_add = Device::Instance().id(),
        .mobile_oper = std::string(carrierAndNetwork[0]),
        .reg_channel = static_cast<uint32_t>(login.GetRegisterChannelId()),
        .system_hardware = ThirdPartManager::GetMobileSystemHardware(),
        .network = std::string(carrierAndNetwork[carrierAndNetwork.size() > 1 ? 1 : 0]),
        .zone_list_req = isAutoPlatReq ? 0u : 1u,
        .auth_type = isOfAStore && login.passwordLogin ? 1u : 0u,
        .is_regist = !isOfAStore && login.isRegist ? 1u : 0u,
    };
    // A guest's open id is the device's id, so it is taken out of the log.
    Debug::LogFormat("open_id:{0} auth_type:{1}", Device::Instance().WithoutId(request.open_id), request.auth_type);

    if (login.open_id == Device::Instance().id()) LoginIDManager::NoteGuestRequest(login.accessToken);
    NetworkConn* const conn = NetworkManager::Current()->m_loginConn();
    // Without a usable connection nothing is sent, yet the result is true. AskAgainInQueue()
    // therefore checks the connection itself before it calls this.
    if (conn && conn->CanSend()) conn->SendPack(0, request, msg::MsgID::VerifyCDKeyID, true);
    return true;
}

}  // namespace hc
