/*
 * Connects events of the Vescor hub to handlers that copy their tables into SDKConfig, go back to
 * the login, end the game or answer a waiting share. Start() makes the connections, and
 * m_subscriptions holds them. The handlers read texts through TextOf(), so they need no check for
 * missing members.
 */
#include "client/platform/publisher/SDKMod.h"

#include <utility>

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "client/common/ISessionControl.h"
#include "client/platform/publisher/PlatformSDK.h"
#include "client/platform/publisher/SDKUtils.h"
#include "stage/objects/World.h"

namespace RUKGame {

using namespace hc;
using SDKFunctions::Table;

namespace {

std::string TextOf(const Table& news, const char* member) {
    const auto found = news.find(member);
    return found == news.end() ? std::string() : found->second;
}

// Only the text "1" is a success, so a missing result counts as a failure.
bool HasSucceeded(const Table& news) {
    return TextOf(news, "result") == "1";
}

void onGotChannelId(const Table& news) {
    SDKConfig& config = SDKConfig::Instance();
    config.serviceID = TextOf(news, "serviceID");
    config.channelID = TextOf(news, "channelID");
    config.channelName = TextOf(news, "channelName");
    config.localeID = TextOf(news, "localeID");
    config.serviceCode = TextOf(news, "serviceCode");
    // Raised last, so that its listeners find the new ids in SDKConfig.
    SDKFunctions::Config::Instance().OnChannelId();
}

void OnLogoutResult(const Table&) {
    SDKConfig::Instance().Token = "";
    SDKConfig::Instance().IsLoginOk = false;
    ReturnToLogin();
}

void OnSwitchResult(const Table& news) {
    SDKConfig::Instance().IsSwitchAccountOk = HasSucceeded(news);
    ReturnToLogin();
}

void OnPayResult(const Table& news) {
    Debug::LogFormat("OnPayResult : Code={0} OrderId={1}", TextOf(news, "result"), TextOf(news, "orderId"));
}

void OnExitGameResult(const Table&) {
    World::Instance().wantsToQuit = true;
}

void OnUISet(const Table& news) {
    SDKConfig& config = SDKConfig::Instance();
    config.bShowGameCenter = ParseOr<int>(TextOf(news, "center")) != 0;
    config.bShowLogout = ParseOr<int>(TextOf(news, "logout")) != 0;
    config.bShowSwitch = ParseOr<int>(TextOf(news, "switch")) != 0;
}

void OnDeviceInfo(const Table& news) {
    SDKConfig& config = SDKConfig::Instance();
    // A version that isn't a number leaves the old one in place, whereas a missing "macaddr"
    // empties the stored address.
    config.iOSVersionCode = ParseNumber<float>(TextOf(news, "osVersion")).value_or(config.iOSVersionCode);
    config.macAddress = TextOf(news, "macaddr");
}

void OnShareResult(const Table& news) {
    // Empties the slot before the call. If the callback starts another share, the callback stored
    // for that share isn't lost.
    const auto listener = std::exchange(SDKFunctions::FBShare::Instance().ShareResult, nullptr);
    if (listener) listener(HasSucceeded(news), TextOf(news, "msg"));
}

}  // namespace

void SDKMod::Start() {
    using Hub = SDKFunctions::Vescor;
    // Only events that carry just a table fit here. OnLogin also has a text, so its type differs.
    // Both share events lead to the same handler, because a single callback waits for either
    // result.
    static constexpr std::pair<Hub::News Hub::*, void (*)(const Table&)> kHandlers[] = {
        {&Hub::OnLogout, OnLogoutResult},
        {&Hub::OnPay, OnPayResult},
        {&Hub::OnSwitchAccout, OnSwitchResult},
        {&Hub::OnUISet, OnUISet},
        {&Hub::OngetChannelId, onGotChannelId},
        {&Hub::OnExitGame, OnExitGameResult},
        {&Hub::OnDeviceInfo, OnDeviceInfo},
        {&Hub::OnFBShareInfo, OnShareResult},
        {&Hub::OnFBFriendInvitation, OnShareResult},
    };
    // Without this, a second Start() would leave two subscriptions per event in the list.
    m_subscriptions.clear();
    for (const auto& [news, handler] : kHandlers) m_subscriptions.push_back((Hub::Instance().*news).Add(handler));
}

// Only "0" ends the game. A table without a result lets it go on.
void SDKMod::OnInitResult(const Table& news) {
    if (TextOf(news, "result") == "0") PlatformSDK::Instance().EndGame();
}

// Setting IsFBAccount is what lets SDKStaticManager::Share() get past its account check.
void SDKMod::OnLoginResult(const std::string& json, const Table& info, const std::string& headPicture) {
    SDKConfig& config = SDKConfig::Instance();
    config.IsLoginOk = config.IsFBAccount = true;
    config.VescorUserId = config.FBID = TextOf(info, "id");
    config.UserName = TextOf(info, "name");
}

void SDKMod::OnFBGetFriendList(const Table& news) {
    if (!HasSucceeded(news)) return;
    SDKUtils::SDKDebug("OnFBGetFriendList", "succeeded");
    SDKUtils::SDKDebug("OnFBGetFriendList", TextOf(news, "msg"));
}

}  // namespace RUKGame
