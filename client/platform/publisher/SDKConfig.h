// Data about the player and the device from the publisher's own services, and the events through which it arrives. In a
// build without these services, nothing raises the events.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "base/Event.h"
#include "base/Singleton.h"

namespace hc {

struct SDKConfig : Singleton<SDKConfig> {
    static constexpr const char* AD_ISO4217 = "TWD";

    bool IsLoginOk = false, IsSwitchAccountOk = false;
    std::optional<std::string> VescorUserId, Token, UserName;
    std::string serviceID, channelID, channelName, localeID, macAddress, serviceCode;
    std::string gender = "1";
    std::string email;
    float iOSVersionCode = 0;

    std::string ChargeCallbackUrl;
    std::string mChargeCurrencyType = "2";
    std::string mChargeShopIdPre = "halfcourt.{0}";

    bool IsFBAccount = false;
    std::string FBHeadImageUrl, FBID;
    std::string FaceBookShareUrl = "https://halfcourt.example/";
    std::string FaceBookSharePictureUrl = "https://halfcourt.example/share.png";

    bool bShowGameCenter = false, bShowLogout = false, bShowSwitch = false;
    uint32_t completeMaxChapterStageId = 0;
};

}  // namespace hc

namespace RUKGame::SDKFunctions {

using Table = std::map<std::string, std::string>;

struct Vescor : hc::Singleton<Vescor> {
    using News = hc::Event<const Table&>;

    hc::Event<const std::string&, const Table&> OnLogin;
    News OnLogout, OnPay, OnExitGame, OnGetVersion, OnUISet, OnGetChannelType, OnServerList, OnSwitchAccout;
    News OngetChannelId, OnServerInfo, OnLoginServer, OnDeviceInfo, OnRecordScreenInfo;
    News OnFBShareInfo, OnFBFriendInvitation;
    News OnFBGetFriendList, OnFBGetFriendListInvitable, OnFBGetFriendListNext, OnFBGetFriendListPrevious;
};

struct Config : hc::Singleton<Config> {
    hc::Event<> OnChannelId;
};

struct FBShare : hc::Singleton<FBShare> {
    // Called once, with the result of the last share.
    std::function<void(bool success, const std::string& text)> ShareResult;
};

}  // namespace RUKGame::SDKFunctions
