// Calls the functions of the publisher's activity on an Android phone. They return nothing; any response would come to
// SDKMod. Only PlatformSDK::Init() adds an AndroidAgent to the scene, and our builds never call it. Without an
// AndroidAgent, most of these calls do nothing.
#pragma once

#include <string>
#include <vector>

#include "stage/device/PhoneBridge.h"
#include "stage/objects/Component.h"

namespace hc {

class AndroidAgent : public Component {
public:
    using Text = const std::string&;
    static constexpr const char* androidClassName = "com.kelvane.tw.QXAndroidSDK";  // class that takes payments

    static std::string JavaInterface(Text className, Text apiName, const std::vector<PhoneValue>& args);

    // --- the account
    static void login() { Call("login"); }
    static void SwitchAccount() { Call("switchAccount"); }
    static void userLogout() { Call("userLogout"); }
    static void userAccount() { Call("userAccount"); }
    static void CheckLogin() { Call("CheckLogin"); }
    static void StorvikLogin(Text type) { Call("SetLoginType", {type}); }
    static void GetChannelID() { Call("GetChannelID"); }
    static void OpenServiceQuestion() { Call("ServiceQuestion"); }
    static void OpenServerList() { Call("OpenServerList"); }
    static void SaveRecentList(Text user, Text list) { Call("SaveRecentList", {user, list}); }
    static void RequestRecentList(Text user) { Call("RequestRecentList", {user}); }
    static void setGameInfo(Text type, Text serverName, Text serverId, Text roleName, Text roleId, Text roleLev,
                            Text roleVipLev) {
        Call("setGameInfo", {type, serverName, serverId, roleName, roleId, roleLev, roleVipLev});
    }
    static void setPurchaseInfo(Text mPrice, Text mCurrencyType, Text mPropName, Text mPropId, Text mPropNum,
                                Text mPropDescribe, Text mDeleverUrl, Text mExtendParams, Text lvl = {},
                                Text vip = {}) {
        JavaInterface(androidClassName, "pay", {mPropName, mPropId});
    }

    // --- the program and the device
    static void exitGame() { Call("exitGame"); }
    static void killGame() { Call("ExitFromGame"); }
    static void RestartGame() { Call("restartApplication"); }
    static void GetBatteryLevel() { Call("GetBatteryLevel"); }

    // --- voice and video
    static void StartVoice(Text str, Text key) { Call("StartVoice", {str, key}); }
    static void EndVoice(int cancel) { Call("EndVoice", {std::to_string(cancel)}); }
    static void PlayVoice(Text str) { Call("PlayVoice", {str}); }
    static void StopVoice() { Call("StopVoice"); }
    static void PlayVideo() {}
    static void EndVideo() { Call("EndVideo"); }

    // --- friends
    static void FBShareInfo(Text imgPath) { Call("FBPhotoShare", {imgPath}); }
    static void FBTextShare(Text title, Text content, Text url, Text pictureUrl) {
        Call("FBTextShare", {title, content, url, pictureUrl});
    }
    static void FB_GetFriendList() { Call("FB_GetFriendList"); }
    static void FB_GetFriendList_invitable() { Call("FB_GetFriendList_invitable"); }
    static void FB_GetFriendList_next() { Call("FB_GetFriendList_next"); }
    static void FB_GetFriendList_previous() { Call("FB_GetFriendList_previous"); }
    static void FB_Friend_Invitation(Text title, Text msg, Text fbId) { Call("Friend_Invitation", {title, msg, fbId}); }

    // --- the publisher's statistics
    static void Ad_Registration() { Call("Ad_Registration"); }
    static void Ad_Login() { Call("Ad_Login"); }
    static void Ad_TutorialComplete() { Call("Ad_TutorialComplete"); }
    static void Ad_Update() { Call("Ad_Update"); }
    static void Ad_Level(Text level) { Call("Ad_Level", {level}); }
    static void SendVescorLog(Text logid, Text logkey, Text logvaljson) {}

private:
    static void Call(std::string_view function, const std::vector<PhoneValue>& arguments = {});
};

// The counterpart of AndroidAgent for an iPhone, where the publisher has no functions.
class iPhoneAgent : public Component {};

}  // namespace hc
