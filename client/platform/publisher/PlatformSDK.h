// The game's calls to the publisher's own services. A build that has these services calls Init() and SDKMod::Start().
// Ours has none. Without Init(), only two functions reach the phone: PurchaseInfo(), and Login(), which then only logs
// out. Many functions do nothing in any build.
#pragma once

#include <string>

#include "base/Singleton.h"
#include "client/platform/publisher/AndroidAgent.h"
#include "stage/objects/Ref.h"

namespace RUKGame {

class PlatformSDK : public hc::Singleton<PlatformSDK> {
public:
    using Text = const std::string&;
    using Agent = hc::AndroidAgent;

    hc::Ref<hc::SceneObject> listener;
    std::string ServerName;
    bool UseVescorLog = false;
    bool IsSetgameInfo = false;

    void Init(Text serverName);

    // --- passed on to AndroidAgent
    void Login();
    void Logout() { IsSetgameInfo = false; }
    void SwitchAccount() { Agent::SwitchAccount(); }
    void SetGameInfo(int type, Text roleName, Text userId, Text userLv, Text userVipLv, Text serverId, Text serverName);
    void PurchaseInfo(Text mPrice, Text mCurrencyType, Text mPropName, Text mPropId, Text mPropNum, Text mPropDescribe,
                      Text mDeleverUrl, Text mExtendParams, Text roleLvl, Text roleVip);
    void GetChannelID() { Agent::GetChannelID(); }
    void OpenPlatCenter() { Agent::userAccount(); }
    void OpenServiceQuestion() { Agent::OpenServiceQuestion(); }
    void EndOrRestartGame() { Agent::RestartGame(); }
    void EndGame() { Agent::exitGame(); }
    void KillGame() { Agent::killGame(); }

    // --- only written to the debug log
    void SendVescorLog(Text logid, Text logkey, Text logvaljson, bool send) const;
    void FB_Friend_Invitation(Text title, Text msg, Text fbId) const;
    void FB_GetFriendList_invitable() const { Trace("FB_GetFriendList_invitable"); }
    void FB_GetFriendList_next() const { Trace("FB_GetFriendList_next"); }
    void FB_GetFriendList_previous() const { Trace("FB_GetFriendList_previous"); }

    // --- without effect
    void FBShareInfo(Text imgPath) {}
    void FBTextShare(Text title, Text content, Text url, Text pictureUrl) {}
    void FB_GetFriendList() {}
    void RequestVoicePermission() {}
    void StartRecordVoice() {}
    void EndRecordVoice() {}
    void PlayVoice() {}
    void StopPlayingVoice() {}
    void StartRecordVideo() {}
    void EndRecordVideo() {}
    void OpenSDKserverlist() {}
    void RequestRecentList() {}
    void SaveRecentList() {}
    void CheckLogin() {}
    void GetBatteryLevel() {}
    void AdTrackOnCustEvent() {}
    void Ad_Registration() {}
    void Ad_Login() {}
    void Ad_TutorialComplete() {}
    void Ad_Update() {}
    void Ad_Level() {}

private:
    static void Trace(std::string_view line);
};

}  // namespace RUKGame
