/*
 * Forwards logins, role data and purchases to Agent, and writes log entries and friend invitations
 * only as debug lines through Trace(). Init() creates the one scene object that carries the agent
 * and the component for the platform's callbacks.
 */
#include "client/platform/publisher/PlatformSDK.h"

#include "base/Format.h"
#include "client/platform/LoginManager.h"
#include "client/platform/PlatformCallbackMessage.h"
#include "client/platform/publisher/SDKUtils.h"
#include "stage/objects/SceneObject.h"

namespace RUKGame {

void PlatformSDK::Init(Text serverName) {
    // A second call changes nothing, not even the server name: after Init("A"), Init("B") keeps
    // "A".
    if (listener) return;
    UseVescorLog = false;
    ServerName = serverName;
    listener = &hc::SceneObject::Create("PlatformListener");
    // Keeps the object and its components alive when the scene changes, so `listener` stays valid.
    listener->staysAcrossScenes = true;
    listener->AddComponent<Agent>();
    listener->AddComponent<hc::PlatformCallbackMessage>();
}

void PlatformSDK::Login() {
    SDKManager::LoginManager::Instance().Logout();
    Agent::login();
}

void PlatformSDK::SetGameInfo(int type, Text roleName, Text userId, Text userLv, Text userVipLv, Text serverId,
                              Text serverName) {
    IsSetgameInfo = true;
    // Agent expects the server's name and id before the role, unlike this method. All are text, so
    // the compiler wouldn't notice a swap.
    Agent::setGameInfo(std::to_string(type), serverName, serverId, roleName.empty() ? "guest" : roleName, userId,
                       userLv, userVipLv);
}

void PlatformSDK::PurchaseInfo(Text mPrice, Text mCurrencyType, Text mPropName, Text mPropId, Text mPropNum,
                               Text mPropDescribe, Text mDeleverUrl, Text mExtendParams, Text roleLvl, Text roleVip) {
    Agent::setPurchaseInfo(mPrice, mCurrencyType, mPropName, mPropId, mPropNum, mPropDescribe, mDeleverUrl,
                           mExtendParams);
}

void PlatformSDK::SendVescorLog(Text logid, Text logkey, Text logvaljson, bool send) const {
    // `send` writes the line even while UseVescorLog is off, as it is after Init().
    if (UseVescorLog || send) Trace(hc::Format("****:logId:[{0}]_logKey:[{1}]_Json:{2}", logid, logkey, logvaljson));
}

void PlatformSDK::FB_Friend_Invitation(Text title, Text msg, Text fbId) const {
    Trace(hc::Format("FB_Friend_Invitation {0}, {1}, {2}", title, msg, fbId));
}

void PlatformSDK::Trace(std::string_view line) {
    SDKUtils::SDKDebug("PlatformSDK", line);
}

}  // namespace RUKGame
