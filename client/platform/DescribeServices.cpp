#include "client/halltables/AdConfig.h"
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/DescribeTable.h"
#include "client/platform/DescribePlatform.h"
#include "client/platform/adverts/AdManager.h"
#include "client/platform/movie/CGPlayer.h"
#include "client/platform/movie/MediaPlayer.h"
#include "client/platform/movie/VideoPlayer.h"
#include "client/platform/privileges/PlatformPrivilegeConfig.h"
#include "client/platform/privileges/PlatformPrivilegeManager.h"
#include "client/platform/publisher/AndroidAgent.h"
#include "client/platform/publisher/SDKStaticManager.h"
#include "client/platform/reports/AppCmtGuideManager.h"
#include "client/platform/reports/CrashReportService.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/platform/share/ShareConfig.h"
#include "client/platform/store/PaymentManager.h"
#include "client/platform/voice/VoiceSdk.h"
#include "client/platform/voice/VoiceToolBar.h"
#include "client/platform/voice/YaYaYunVoiceManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/Describe.h"
#include "stage/render/Camera.h"

namespace hc {

namespace {

using Text = const std::string&;

void DescribeAdverts() {
    DescribeRow<AdData>("AdData").HC_MEMBERS(AdData, id, category, sub_category, cooldown_time, ad_time, ad_type,
                                             awardpack, adid_google, adid_huawei, adid_pangle);
    DescribeTable<AdConfig>("AdConfig")
        .HC_MEMBERS(AdConfig, AdLists)
        .Function<&AdConfig::GetAdData>("GetAdData", {"id"})
        .Function<&AdConfig::GetAdDataByCategoryAndSub_category>("GetAdDataByCategoryAndSub_category",
                                                                 {"category", "sub_category"})
        .Function<&AdConfig::getAdDataByCategory>("getAdDataByCategory", {"category"});
    DescribeComponent<AdManager>("AdManager")
        .HC_FUNCTIONS(AdManager, AdManagerCallback)
        .ForScripts()
        .Property("Instance", [] { return &AdManager::Instance(); })
        .HC_FUNCTIONS(AdManager, GetInstance, IsHasInstance, Init, Destroy, ShowRewardAd, ShowBannerAd, showOpenAd,
                      showInsertAd);
}

void DescribeSharesAndReports() {
    using SDKManager::UmengSdk;
    DescribeRow<ShareRes>("ShareRes")
        .HC_MEMBERS(ShareRes, id, picAtlas, pic, fontAtlas, fontPic, position)
        .HC_FUNCTIONS(ShareRes, ToString);
    ClassInfo::Describe<SDKStaticManager>("SDKStaticManager")
        .HC_FUNCTIONS(SDKStaticManager, UserOpenID, GetOpenID, GetAccesskey, GetAreaId, GetZoneId, GetPfKey, GetAppId,
                      GetStringToBase64, OpenUrl, Pay, LoginOut)
        .HC_FUNCTIONS(SDKStaticManager, Screenshot, ScreenShotArea, GetShareResRandom, GetShareType, Share, ShareURL,
                      SharePhoto, ShareAnnounceToGroup, FB_Friend_Invitation);
    ClassInfo::Describe<UmengSdk>("SDKManager.UmengSdk")
        .HC_FUNCTIONS(UmengSdk, count, countWithProperty, countEventTime, setBeginTime, getBeginTime, getDeltaTime);
    DescribeComponent<CrashReportService>("CrashReportService");
    DescribeComponent<CrashReportManager>("CrashReportManager");
    DescribeComponent<AndroidAgent>("AndroidAgent");
    DescribeComponent<iPhoneAgent>("iPhoneAgent");
    ClassInfo::DescribeNamespace("LuaHelper")
        .Function("TryTriggerAppCmt",
                  [](uint32_t type, uint32_t value) { AppCmtGuideManager::Instance().TryTrigger(type, value); })
        .Function("SaveAppCmtState", [] { AppCmtGuideManager::Instance().SavePassedState(); });
}

// --- privileges. To scripts all of the manager is static.

using Privileges = PlatformPrivilegeManager;

auto PrivilegeStatics() {
    return ClassInfo::DescribeNamespace("PlatformPrivilegeManager");
}

template <auto member>
void DescribeField(const char* name) {
    using Value = std::remove_reference_t<decltype(Privileges::Instance().*member)>;
    PrivilegeStatics().Property(
        name, [] { return Privileges::Instance().*member; },
        [](Value value) { Privileges::Instance().*member = value; });
}

template <auto get, auto set>
void DescribeChecked(const char* name) {
    PrivilegeStatics().Property(
        name, [] { return (Privileges::Instance().*get)(); },
        [](uint32_t value) { (Privileges::Instance().*set)(value); });
}

void InitPrivilege(const std::optional<std::vector<uint32_t>>& granted, uint32_t& login, uint32_t& vip) {
    Privileges::Instance().InitPrivilege(granted, login, vip);
}

void DescribePrivilegeManager() {
    DescribeField<&Privileges::OpenID>("OpenID");
    DescribeField<&Privileges::LoginPrivilegeDovraFlag>("LoginPrivilegeDovraFlag");
    DescribeField<&Privileges::LoginPrivilegeMLFlag>("LoginPrivilegeMLFlag");
    DescribeField<&Privileges::VipPrivilegeFlag>("VipPrivilegeFlag");
    DescribeField<&Privileges::LinkOneFlag>("LinkOneFlag");
    DescribeField<&Privileges::LinkTwoFlag>("LinkTwoFlag");
    DescribeField<&Privileges::LinkThreeFlag>("LinkThreeFlag");
    DescribeField<&Privileges::LinkFourFlag>("LinkFourFlag");
    DescribeField<&Privileges::DataMoreFlag>("DataMoreFlag");
    DescribeField<&Privileges::LinkEnterFlag>("LinkEnterFlag");
    DescribeField<&Privileges::KelvorFlag>("KelvorFlag");
    DescribeField<&Privileges::DataMore>("DataMore");
    DescribeChecked<&Privileges::Platform, &Privileges::set_Platform>("Platform");
    DescribeChecked<&Privileges::LoginPrivilege, &Privileges::set_LoginPrivilege>("LoginPrivilege");
    DescribeChecked<&Privileges::VipPrivilege, &Privileges::set_VipPrivilege>("VipPrivilege");
    PrivilegeStatics()
        .Property("IOS", [] { return false; })
        .Property("PlatformFlag", [] { return true; })
        .HC_MEMBERS(Privileges, NONE_PLATFORM, ML_PLATFORM, DOVRA_PLATFORM, NONE_PRIVILEGE, ML_PRIVILEGE,
                    DOVRA_PRIVILEGE, DOVRA_VIP_PRIVILEGE, DOVRA_SUPER_PRIVILEGE)
        .HC_FUNCTIONS(Privileges, SetRedDotInfoByKey, GetRedDotInfoByKey, CheckRedDotInfoByKey)
        .Function("CheckLoginPrivilege", [](uint32_t id) { return Privileges::Instance().CheckLoginPrivilege(id); })
        .Function("CheckLoginPrivilegeFlag", [] { return Privileges::Instance().CheckLoginPrivilegeFlag(); })
        .Function("CheckVipPrivilege", [](uint32_t id) { return Privileges::Instance().CheckVipPrivilege(id); })
        .Function("CheckVipPrivilegeFlag", [] { return Privileges::Instance().CheckVipPrivilegeFlag(); })
        .Function("CheckLinkFlagByIndex",
                  [](int32_t icon) { return Privileges::Instance().CheckLinkFlagByIndex(icon); })
        .Function<&InitPrivilege>("InitPrivilege", {"privileges", "out loginPrivilege", "out vipPrivilege"})
        .Function("FreshPrivilege",
                  [](uint32_t id, bool disable) { Privileges::Instance().FreshPrivilege(id, disable); })
        .Function("RequestDataMore",
                  [](std::function<void(bool)> callBack) { Privileges::Instance().RequestDataMore(callBack); })
        .Function("PayMonth", [](int32_t index) { SDKManager::PaymentManager::Instance().PayMonth(index, {}); })
        .Function("GetAwardByPackID", [](uint32_t pack) {
            return ConfigManager::GetConfig<AwardPackDataConfig>()->GetAwardPackDatasByID(pack);
        });
}

void DescribePrivilegeTables() {
    using Table = PlatformPrivilegeConfig;
    DescribeRow<PlatformPrivilegeData>("PlatformPrivilegeData")
        .HC_MEMBERS(PlatformPrivilegeData, ID, Name, Icon, Image, Additions, Matchs, Novice, Renew, Link);
    DescribeRow<PlatformLinkData>("PlatformLinkData").HC_MEMBERS(PlatformLinkData, ID, Link);
    DescribeTable<Table>("PlatformPrivilegeConfig")
        .Function<&Table::GetPlatformPrivilegeDataByID>("GetPlatformPrivilegeDataByID", {"id"})
        .Function<&Table::GetPlatformLinkDataByID>("GetPlatformLinkDataByID", {"id"});
}

void DescribeVoice() {
    using Voice = YaYaYunVoiceManager;
    DescribeComponent<VoiceSdk>("VoiceSdk").HC_FUNCTIONS(VoiceSdk, Answer);
    DescribeComponent<YaYaYunVoiceToolBar>("YaYaYunVoiceToolBar").HC_FUNCTIONS(YaYaYunVoiceToolBar, FreshPassTime);
    DescribeComponent<HollinVoiceToolBar>("HollinVoiceToolBar").HC_FUNCTIONS(HollinVoiceToolBar, FreshPassTime);
    ClassInfo::DescribeNamespace("LuaHelper")
        .HC_FUNCTIONS(Voice, GetVoiceRoomId, GetVoiceUserId)
        .Function("SetMicEnable", [](bool isOn) { Voice::Instance().set_MicroEnable(isOn); })
        .Function("SetSpeakerEnable", [](bool isOn) { Voice::Instance().set_SpeakerEnable(isOn); })
        .Function("JoinVoiceRoom", [](Text userId, Text roomId) { Voice::Instance().JoinRoom(userId, roomId); })
        .Function("QuitVoiceRoom", [] { Voice::Instance().QuitRoom(); })
        .Function("isJoinedVoice", [] { return Voice::Instance().isJoinedVoice; });
}

void DescribeMovies() {
    DescribeComponent<VideoPlayer>("VideoPlayer").HC_MEMBERS(VideoPlayer, loops, autoPlays);
    DescribeComponent<CGPlayer>("CGPlayer").HC_MEMBERS(CGPlayer, _playCG);
    DescribeComponent<MediaPlayer>("MediaPlayer")
        .HC_MEMBERS(MediaPlayer, autoPlay)
        .HC_FUNCTIONS(MediaPlayer, Load, Play, Pause);
}

}  // namespace

void DescribePhoneServices() {
    DescribeAdverts();
    DescribeSharesAndReports();
    DescribePrivilegeManager();
    DescribePrivilegeTables();
    DescribeVoice();
    DescribeMovies();
}

}  // namespace hc
