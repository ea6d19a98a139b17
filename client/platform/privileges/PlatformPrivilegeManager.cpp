/*
 * Decides which platform privileges count, by comparing their ids with the platform and the flags.
 * FreshPrivilege() edits the list of the logged-in account, lets InitPrivilege() derive the login
 * and VIP privilege from it, and stores both in MainPlayer, not in this manager's own fields.
 * Those change only through the setters, which replace unfitting values. The rest serves the
 * icons: red dots are remembered as times in Preferences, and one more depends on the answer of a
 * web service, which a routine awaits frame by frame.
 */
#include "client/platform/privileges/PlatformPrivilegeManager.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Text.h"
#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/common/ServerTime.h"
#include "client/net/HttpHelper.h"
#include "client/platform/JsonText.h"
#include "client/platform/WallTime.h"
#include "client/platform/privileges/PlatformPrivilegeConfig.h"
#include "client/platform/publisher/SDKStaticManager.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Account.h"
#include "stage/play/Preferences.h"

namespace hc {

namespace {

using Manager = PlatformPrivilegeManager;

bool IsVip(uint32_t privilege) {
    return privilege == Manager::DOVRA_VIP_PRIVILEGE || privilege == Manager::DOVRA_SUPER_PRIVILEGE;
}

// The account ID in the key gives each account on a device its own marks.
std::string RedDotKey(const std::string& key) {
    return MainPlayer::Instance().AccountID() + "_" + key;
}

// Works byte by byte: a space becomes "%20", and a letter of several bytes becomes several
// escapes.
std::string PercentEncoded(std::string_view text) {
    constexpr std::string_view kHarmless = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
    std::string encoded;
    for (const char letter : text) {
        if (kHarmless.find(letter) != std::string_view::npos) {
            encoded += letter;
        } else {
            // The cast to uint8_t comes first because char may be signed: the byte 0xE4 would
            // otherwise widen to 0xFFFFFFE4.
            encoded += "%" + ToUpper(Format("{0:x2}", uint32_t{static_cast<uint8_t>(letter)}));
        }
    }
    return encoded;
}

std::string DataMoreAddress(const std::string& link, std::string_view token) {
    const uint32_t channel = SDKStaticManager::GetAreaId();
    return Format("{0}?acctype={1}&auth_openid={2}&access_token={3}&roleid={4}&worldid={5}&area={6}&platform={7}", link,
                  channel == Manager::DOVRA_PLATFORM ? "dovra" : "ml", PercentEncoded(SDKStaticManager::GetOpenID()),
                  PercentEncoded(token), PercentEncoded(MainPlayer::Instance().AccountID()),
                  SDKStaticManager::GetZoneId(), channel, GlobalConst::Instance().PlatId());
}

// Accepts `data` as a JSON boolean or as text in any case, such as true or "True". Invalid JSON, a
// missing `data` or a code other than 200 ends in the handler, is logged and counts as false.
bool ReadDataMore(const std::string& body) {
    try {
        const auto answer = nlohmann::json::parse(body);
        if (JsonText(answer, "code") != "200") throw FormatError(JsonText(answer, "msg"));
        const nlohmann::json& data = answer.at("data");
        return ToLower(data.is_string() ? data.get<std::string>() : data.dump()) == "true";
    } catch (const std::exception& exception) {
        Debug::LogError(exception.what());
        return false;
    }
}

}  // namespace

// --- privileges that can be granted

bool Manager::CheckLoginPrivilege(uint32_t privilege) const {
    // Works because a login privilege has the same number as its platform: 1 for ML, 2 for DOVRA.
    return privilege == platform && CheckLoginPrivilegeFlag();
}

bool Manager::CheckLoginPrivilegeFlag() const {
    return (LoginPrivilegeDovraFlag && platform == DOVRA_PLATFORM) || (LoginPrivilegeMLFlag && platform == ML_PLATFORM);
}

bool Manager::CheckVipPrivilege(uint32_t privilege) const {
    return IsVip(privilege) && CheckVipPrivilegeFlag();
}

// --- the current privileges

void Manager::WarnOf(uint32_t value) const {
    Debug::LogWarningFormat("{0} => Error Privilege Value : {1} ==> Defaut : NONE_PRIVILEGE", platform, value);
}

void Manager::set_Platform(uint32_t value) {
    // Assigned before the check, since FitsPlatform() compares with the new platform. Changing
    // from 2 to 1 resets a login privilege of 2. Set the platform before the privileges, as their
    // setters test against it.
    platform = value;
    if (FitsPlatform(loginPrivilege)) return;
    WarnOf(platform);
    loginPrivilege = NONE_PRIVILEGE;
}

void Manager::set_LoginPrivilege(uint32_t value) {
    if (value > DOVRA_PRIVILEGE) WarnOf(value);
    // The range check is needed besides FitsPlatform(), because set_Platform() accepts any number:
    // on a platform 3, the value 3 would fit.
    loginPrivilege = value <= DOVRA_PRIVILEGE && FitsPlatform(value) ? value : NONE_PRIVILEGE;
}

void Manager::set_VipPrivilege(uint32_t value) {
    const bool isValid = platform == DOVRA_PLATFORM && (value == NONE_PRIVILEGE || IsVip(value));
    if (!isValid) WarnOf(value);
    vipPrivilege = isValid ? value : NONE_PRIVILEGE;
}

// Leaves `login` and `vip` as they are if the list is missing or nothing in it counts, so the
// caller must initialize them. On platform 2 with the login and VIP flags set, the ids 1, 2, 3 and
// 4 give login 2 and VIP 4.
void Manager::InitPrivilege(const std::optional<std::vector<uint32_t>>& privileges, uint32_t& login,
                            uint32_t& vip) const {
    if (!privileges) return Debug::LogWarning("Not Valid Platform privileges");
    for (const uint32_t id : *privileges) {
        if (CheckLoginPrivilege(id)) login = id;
        if (CheckVipPrivilege(id)) vip = std::max(vip, id);
    }
}

void Manager::FreshPrivilege(uint32_t privilege, bool disable) const {
    Debug::LogFormat("FreshPrivilege : {0} => {1}", privilege, disable);
    MainPlayer& account = MainPlayer::Instance();
    if (!account.PlatformPrivilege) return Debug::Log("FreshPrivilege : Data Error");
    std::vector<uint32_t>& granted = account.PlatformPrivilege->privileges;
    if (disable && std::erase(granted, privilege) > 0) {
        Debug::LogFormat("FreshPrivilege : Remove Privilege =>{0}", privilege);
    } else if (!disable && std::ranges::count(granted, privilege) == 0) {
        granted.push_back(privilege);
        Debug::LogFormat("FreshPrivilege : Add Privilege =>{0}", privilege);
    }
    // Both are derived again from the whole list, because a removal can uncover a lower privilege:
    // without 4, a remaining 3 becomes the VIP privilege. Starting from NONE_PRIVILEGE matters, as
    // InitPrivilege() writes only what it finds.
    uint32_t login = NONE_PRIVILEGE, vip = NONE_PRIVILEGE;
    InitPrivilege(granted, login, vip);
    account.set_LoginPrivilege(login);
    account.set_PlatformVipPrivilege(vip);
    Debug::LogFormat("FreshPrivilege : LoginPrivilege => {0}     PlatformVipPrivilege => {1}", login, vip);
}

// --- icons and red dots

bool Manager::CheckLinkFlagByIndex(int32_t index) const {
    switch (static_cast<PlatIconIndexDefine>(index)) {
        case PlatIconIndexDefine::One:
            return LinkOneFlag && CheckVipPrivilegeFlag();
        case PlatIconIndexDefine::Two:
            return LinkTwoFlag && platform == DOVRA_PLATFORM;
        case PlatIconIndexDefine::Three:
            return LinkThreeFlag && platform == ML_PLATFORM;
        case PlatIconIndexDefine::Four:
            return LinkFourFlag;
        case PlatIconIndexDefine::Kelvor:
            return KelvorFlag;
        case PlatIconIndexDefine::DataMore:
            return DataMoreFlag;
        case PlatIconIndexDefine::LinkEnter:
            return LinkEnterFlag;
    }
    // Reached by numbers outside the enum, such as 0 or 8, which the cast lets through.
    return false;
}

void Manager::SetRedDotInfoByKey(const std::string& key) {
    Preferences::Instance().SetText(RedDotKey(key), std::to_string(ServerTime::Instance().mTime()));
    Preferences::Instance().Save();
}

std::string Manager::GetRedDotInfoByKey(const std::string& key) {
    return Preferences::Instance().GetText(RedDotKey(key));
}

bool Manager::CheckRedDotInfoByKey(const std::string& key) {
    constexpr int64_t kZone = 8 * WallTime::kHour;
    constexpr int kFirstHour = 4;
    const std::optional<int64_t> marked = ParseNumber<int64_t>(GetRedDotInfoByKey(key));
    // Without a readable time, the dot counts as never hidden.
    if (!marked) return true;
    // Adding eight hours before the split makes the day and hour those of UTC+8.
    const std::tm then = WallTime::PartsOf(*marked + kZone);
    const std::tm now = WallTime::PartsOf(ServerTime::Instance().mTime() + kZone);
    // A mark made at 05:00 still hides the dot at 23:00 of that day. One made at 03:00 belongs to
    // the previous platform day, so it goes on to the last line, which shows the dot from 04:00.
    if (then.tm_yday == now.tm_yday && then.tm_hour >= kFirstHour) return false;
    if (then.tm_yday != now.tm_yday && then.tm_yday + 1 != now.tm_yday) return true;
    return now.tm_hour >= kFirstHour;
}

void Manager::RequestDataMore(std::function<void(bool)> callBack) {
    // Reset first, so that an earlier true doesn't outlive a request that fails.
    DataMore = false;
    Scheduler::Instance().StartRoutine(AskDataMore(std::move(callBack)));
}

// Takes `callBack` by value, because the routine outlives the call that started it and a reference
// could dangle. A failed request calls it with false, but a missing link row ends the routine
// without calling it.
Routine Manager::AskDataMore(std::function<void(bool)> callBack) {
    constexpr uint32_t kLinkRow = 8;
    const auto* const link = ConfigManager::GetConfig<PlatformPrivilegeConfig>()->GetPlatformLinkDataByID(kLinkRow);
    if (!link) {
        Debug::LogError(" PlatformLinkData NULL");
        co_return;
    }
    // Logged with an empty token, which keeps the access token out of the log.
    Debug::LogFormat("DataMore Red Dot : {0}", DataMoreAddress(link->Link, {}));
    HttpHelper http;
    // `link` is last used here, before the first wait, so a table that is read again meanwhile
    // can't leave it dangling.
    const auto answer = http.GetResponseAsync(DataMoreAddress(link->Link, SDKStaticManager::GetAccesskey()));
    while (!answer->IsCompleted) co_await NextFrame();
    if (answer->Error.empty()) DataMore = ReadDataMore(answer->Content);
    if (callBack) callBack(DataMore);
}

}  // namespace hc
