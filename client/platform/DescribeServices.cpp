/*
 * Registers the tables, components and managers for adverts, sharing, reports, privileges, voice
 * and movies, so that scripts and templates reach them by name. Each helper covers one or two of
 * these areas, and DescribePhoneServices() runs them one after the other. Members whose C++ form
 * suits a script are listed directly. Lambdas adapt the others: they fetch a singleton, choose an
 * overload, or split a parameter into an input and an output. Two helpers add functions to the
 * same namespace, LuaHelper, so check both before you add a name there.
 */
#include "client/halltables/AdConfig.h"
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/DescribeTable.h"
#include "client/platform/DescribePlatform.h"
#include "client/platform/PushConfig.h"
#include "client/platform/adverts/AdManager.h"
#include "client/platform/movie/CGPlayer.h"
#include "client/platform/movie/MediaPlayer.h"
#include "client/platform/movie/VideoPlayer.h"
#include "client/platform/privileges/PlatformPrivilegeConfig.h"
#include "client/platform/privileges/PlatformPrivilegeManager.h"
#include "client/platform/publisher/AndroidAgent.h"
#include "client/platform/publisher/SDKStaticManager.h"
#include "client/platform/reports/AppCmtGuideManager.h"
#include "client/platform/reports/AppStoreCmtConfig.h"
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
    // The names in braces belong to the parameters by position. They are given here as texts, so
    // renaming a parameter in C++ doesn't change them.
    DescribeTable<AdConfig>("AdConfig")
        .HC_MEMBERS(AdConfig, AdLists)
        .Function<&AdConfig::GetAdData>("GetAdData", {"id"})
        .Function<&AdConfig::GetAdDataByCategoryAndSub_category>("GetAdDataByCategoryAndSub_category",
                                                                 {"category", "sub_category"})
        .Function<&AdConfig::getAdDataByCategory>("getAdDataByCategory", {"category"});
    // The getter of Instance returns the singleton's address, so a script works with the one
    // shared manager and not with a copy. GetInstance is registered as well, as a function instead
    // of a property.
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
    DescribeRow<ShareBase>("ShareBase").HC_MEMBERS(ShareBase, id, type, res_id, id0, id1, id2, id3);
    DescribeRow<ShareInfo>("ShareInfo")
        .HC_MEMBERS(ShareInfo, id, type, flag, action, tag, icon, preview, ext, url, title, desc);
    // GetShareInfo is overloaded, so its name alone doesn't tell which function is meant. Each
    // lambda's parameters select one overload: a single number finds an entry by its own id, while
    // a share's id together with a platform finds the entry of that share for that platform. Both
    // keep the same name for scripts and differ in the number of arguments.
    DescribeTable<ShareConfig>("ShareConfig")
        .Function<&ShareConfig::GetShareBase>("GetShareBase", {"id"})
        .Function<&ShareConfig::GetShareRes>("GetShareRes", {"id"})
        .Function("GetShareInfo", [](const ShareConfig& table, uint32_t id) { return table.GetShareInfo(id); },
                  {"infoId"})
        .Function("GetShareInfo",
                  [](const ShareConfig& table, uint32_t share, SDKManager::eSharePlat plat) {
                      return table.GetShareInfo(share, plat);
                  },
                  {"shareId", "plat"})
        .Function<&ShareConfig::GetShareResRandom>("GetShareResRandom", {"shareID"});
    DescribeRow<ShareActivity>("ShareActivity")
        .HC_MEMBERS(ShareActivity, id, name, shareID, link, enterBtnAtlas, enterBtnIconPath, contentAtlas,
                    contentIconPath, awardpack1);
    DescribeTable<ShareActivityConfig>("ShareActivityConfig")
        .Function<&ShareActivityConfig::GetShareActivityConfigById>("GetShareActivityConfigById", {"id"});
    // Both lists belong to the same class. The split only groups the functions: the second list
    // has those for screenshots and sharing, the first has the others.
    ClassInfo::Describe<SDKStaticManager>("SDKStaticManager")
        .HC_FUNCTIONS(SDKStaticManager, UserOpenID, GetOpenID, GetAccesskey, GetAreaId, GetZoneId, GetPfKey, GetAppId,
                      GetStringToBase64, OpenUrl, Pay, LoginOut)
        .HC_FUNCTIONS(SDKStaticManager, Screenshot, ScreenShotArea, GetShareResRandom, GetShareType, Share, ShareURL,
                      SharePhoto, ShareAnnounceToGroup, FB_Friend_Invitation);
    // The registered name contains the C++ namespace, separated by a dot. The plain name UmengSdk
    // is not what is registered here.
    ClassInfo::Describe<UmengSdk>("SDKManager.UmengSdk")
        .HC_FUNCTIONS(UmengSdk, count, countWithProperty, countEventTime, setBeginTime, getBeginTime, getDeltaTime);
    // These four components are registered by name only. No function or field of theirs is listed,
    // so one that a script should use must be added here first.
    DescribeComponent<CrashReportService>("CrashReportService");
    DescribeComponent<CrashReportManager>("CrashReportManager");
    DescribeComponent<AndroidAgent>("AndroidAgent");
    DescribeComponent<iPhoneAgent>("iPhoneAgent");
    DescribeTable<AppStoreCmtConfig>("AppStoreCmtConfig")
        .Function<&AppStoreCmtConfig::Condition>("Condition", {"type", "value"})
        .Function<&AppStoreCmtConfig::GetTxtContent>("GetTxtContent", {"type"});
    // HC_FUNCTIONS takes only the names of functions, while Function also names the parameters.
    // SetPushInfo has six of them, so their names help to keep them in order.
    DescribeTable<PushConfig>("PushConfig")
        .HC_FUNCTIONS(PushConfig, GetPushConfigFrameCount, ProcessOver)
        .Function<&PushConfig::SetPushInfo>("SetPushInfo", {"id", "type", "online", "date", "time", "content"});
    // These functions need no object from the script. The lambdas call Instance() when a script
    // calls them and not during registration, so registering them doesn't touch the manager.
    ClassInfo::DescribeNamespace("LuaHelper")
        .Function("TryTriggerAppCmt",
                  [](uint32_t type, uint32_t value) { AppCmtGuideManager::Instance().TryTrigger(type, value); })
        .Function("SaveAppCmtState", [] { AppCmtGuideManager::Instance().SavePassedState(); });
}

void DescribePrivilegeManager() {
    using Privileges = PlatformPrivilegeManager;
    // IOS and PlatformFlag don't read any state: they are always false and true, on every
    // platform. PayMonth and GetAwardByPackID don't take the manager as a parameter, unlike
    // InitPrivilege, which works on the object that it is called on. PayMonth also fills in an
    // empty second argument, which scripts can't set.
    ClassInfo::Describe<Privileges>("PlatformPrivilegeManager")
        .ForScripts()
        .HC_MEMBERS(Privileges, OpenID, LoginPrivilegeDovraFlag, LoginPrivilegeMLFlag, VipPrivilegeFlag, LinkOneFlag,
                    LinkTwoFlag, LinkThreeFlag, LinkFourFlag, DataMoreFlag, LinkEnterFlag, KelvorFlag, DataMore)
        .HC_MEMBERS(Privileges, NONE_PLATFORM, ML_PLATFORM, DOVRA_PLATFORM, NONE_PRIVILEGE, ML_PRIVILEGE,
                    DOVRA_PRIVILEGE, DOVRA_VIP_PRIVILEGE, DOVRA_SUPER_PRIVILEGE)
        .HC_PROPERTIES(Privileges, Platform, LoginPrivilege, VipPrivilege)
        .Property("IOS", [] { return false; })
        .Property("PlatformFlag", [] { return true; })
        .HC_FUNCTIONS(Privileges, SetRedDotInfoByKey, GetRedDotInfoByKey, CheckRedDotInfoByKey, CheckLoginPrivilege,
                      CheckLoginPrivilegeFlag, CheckVipPrivilege, CheckVipPrivilegeFlag, CheckLinkFlagByIndex,
                      FreshPrivilege, RequestDataMore)
        .Function("InitPrivilege",
                  [](const Privileges& self, const std::optional<std::vector<uint32_t>>& granted, uint32_t loginBefore,
                     uint32_t vipBefore, uint32_t& login, uint32_t& vip) {
                      // The C++ method takes both values by reference, while a script passes the
                      // old values and receives the new ones separately. The old values must be
                      // copied before the call: if the method leaves one unchanged, the script
                      // gets its old value back. For example, with loginBefore=1 and vipBefore=2
                      // the method starts with login 1 and vip 2. If the script omits them, both
                      // start at 0.
                      login = loginBefore;
                      vip = vipBefore;
                      self.InitPrivilege(granted, login, vip);
                  },
                  {"privileges", "loginBefore=0", "vipBefore=0", "out loginPrivilege", "out vipPrivilege"})
        .Function("PayMonth", [](int32_t index) { SDKManager::PaymentManager::Instance().PayMonth(index, {}); })
        .Function("GetAwardByPackID", [](uint32_t pack) {
            // The table is looked up on each call, so it doesn't have to be loaded yet when the
            // classes are registered.
            return ConfigManager::GetConfig<AwardPackDataConfig>()->GetAwardPackDatasByID(pack);
        });
}

void DescribePrivilegeTables() {
    using Table = PlatformPrivilegeConfig;
    DescribeRow<PlatformPrivilegeData>("PlatformPrivilegeData")
        .HC_MEMBERS(PlatformPrivilegeData, ID, Name, Icon, Image, Additions, Matchs, Novice, Renew, Link);
    DescribeRow<PlatformLinkData>("PlatformLinkData").HC_MEMBERS(PlatformLinkData, ID, Link);
    // One table serves both kinds of rows above, each through its own lookup by id.
    DescribeTable<Table>("PlatformPrivilegeConfig")
        .Function<&Table::GetPlatformPrivilegeDataByID>("GetPlatformPrivilegeDataByID", {"id"})
        .Function<&Table::GetPlatformLinkDataByID>("GetPlatformLinkDataByID", {"id"});
}

void DescribeVoice() {
    using Voice = YaYaYunVoiceManager;
    DescribeComponent<VoiceSdk>("VoiceSdk").HC_FUNCTIONS(VoiceSdk, Answer);
    DescribeComponent<YaYaYunVoiceToolBar>("YaYaYunVoiceToolBar").HC_FUNCTIONS(YaYaYunVoiceToolBar, FreshPassTime);
    DescribeComponent<HollinVoiceToolBar>("HollinVoiceToolBar").HC_FUNCTIONS(HollinVoiceToolBar, FreshPassTime);
    // JoinVoiceRoom takes the user first and then the room. Both are texts, so no type check
    // notices if a script swaps them. isJoinedVoice is a function that reads the manager's field
    // on each call, so a script gets the current state and must call it again to notice a change.
    ClassInfo::DescribeNamespace("LuaHelper")
        .HC_FUNCTIONS(Voice, GetVoiceRoomId, GetVoiceUserId)
        .Function("SetMicEnable", [](bool isOn) { Voice::Instance().set_MicroEnable(isOn); })
        .Function("SetSpeakerEnable", [](bool isOn) { Voice::Instance().set_SpeakerEnable(isOn); })
        .Function("JoinVoiceRoom", [](Text userId, Text roomId) { Voice::Instance().JoinRoom(userId, roomId); })
        .Function("QuitVoiceRoom", [] { Voice::Instance().QuitRoom(); })
        .Function("isJoinedVoice", [] { return Voice::Instance().isJoinedVoice; });
}

void DescribeMovies() {
    // The two players spell a similar field differently: autoPlays here, but autoPlay in
    // MediaPlayer. Only the exact name of each class is registered.
    DescribeComponent<VideoPlayer>("VideoPlayer").HC_MEMBERS(VideoPlayer, loops, autoPlays);
    DescribeComponent<CGPlayer>("CGPlayer").HC_MEMBERS(CGPlayer, _playCG);
    DescribeComponent<MediaPlayer>("MediaPlayer")
        .HC_MEMBERS(MediaPlayer, autoPlay)
        .HC_FUNCTIONS(MediaPlayer, Load, Play, Pause);
}

}  // namespace

// The helpers are local to this file and run only from here. A new helper must be called here too,
// or its classes stay unknown to reflection.
void DescribePhoneServices() {
    DescribeAdverts();
    DescribeSharesAndReports();
    DescribePrivilegeManager();
    DescribePrivilegeTables();
    DescribeVoice();
    DescribeMovies();
}

}  // namespace hc
