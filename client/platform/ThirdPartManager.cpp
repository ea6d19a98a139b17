/*
 * Turns reminders into texts for the phone's notification service, and passes calls about
 * privileges, sign-in and the store on to the singletons that do the work. SetPush() chooses by
 * the reminder's type: dated and delayed ones both end in PushOnce(), which checks the time, while
 * PushDaily() builds a week of single reminders. All of them calculate in WallTime's local seconds
 * and write the result as a date and time.
 */
#include "client/platform/ThirdPartManager.h"

#include "base/DateTime.h"
#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "client/platform/LoginManager.h"
#include "client/platform/PushConfig.h"
#include "client/platform/SDKTools.h"
#include "client/platform/WallTime.h"
#include "client/platform/privileges/PlatformPrivilegeManager.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/platform/store/PaymentManager.h"
#include "stage/device/Device.h"

namespace hc {

HC_ENUM_NAMES(PublisherStatistic, LEVEL, DiamondBuy, DiamondFree, GetGold, CommonBuy)

namespace {

std::string NotificationText(const PushItem& reminder, const std::string& fireTime) {
    return Format("fireDate@{0}@alertBody@{1}@userInfoKey@{2}", fireTime, reminder.content, reminder.id);
}

// A time that can't be parsed is logged and one in the past is dropped silently. A time equal to
// the present second still passes.
void PushOnce(const PushItem& reminder, const std::string& fireTime) {
    const std::optional<int64_t> moment = ParseDateTime(fireTime);
    if (!moment) return Debug::LogErrorFormat("Parse firedate error for {0},id:{1}", fireTime, reminder.id);
    if (*moment < WallTime::Now()) return;
    SDKManager::SDKTools::SetPush(NotificationText(reminder, fireTime), reminder.online == 1, fireTime);
}

// The delay becomes a date and time, so that PushOnce() can handle it like a dated reminder. At
// 2031-05-17 18:30:00, a delay of "5400" gives "2031-05-17 20:00:00". If the delay is no number,
// the reminder comes after kDay seconds.
void PushAfterDelay(const PushItem& reminder) {
    const std::optional<int32_t> seconds = ParseNumber<int32_t>(reminder.time);
    if (!seconds) Debug::LogErrorFormat("Try Parse first win time {0} faile", reminder.time);
    const int64_t delay = seconds.value_or(kDay);
    PushOnce(reminder, WallTime::Text(WallTime::Now() + delay, "%Y-%m-%d %H:%M:%S"));
}

void PushDaily(const PushItem& reminder) {
    constexpr int kDays = 7;
    const int64_t now = WallTime::Now();
    for (int day = 0; day < kDays; ++day) {
        // Only the date is taken from the shifted moment; the time of day comes from the reminder.
        // At 20:00 with the time "18:30:00", today's reminder is skipped and those of the next six
        // days are scheduled.
        const std::string fireTime = WallTime::Text(now + day * kDay, "%Y-%m-%d ") + reminder.time;
        // Only today's time can have passed already, so the later days need no check.
        if (day == 0 && ParseDateTime(fireTime).value_or(now) < now) continue;
        // Passes false whatever `online` says, so a daily reminder isn't rejected as an online
        // one.
        SDKManager::SDKTools::SetPush(NotificationText(reminder, fireTime) + "@", false, {});
    }
}

}  // namespace

void ThirdPartManager::SetPush(const PushItem& reminder) {
    switch (reminder.type) {
        case PushItem::kDaily:
            return PushDaily(reminder);
        case PushItem::kDated:
            // The blank joins the two cells to the form that PushOnce() parses, such as
            // "2031-05-17 18:30:00".
            return PushOnce(reminder, reminder.date + " " + reminder.time);
        case PushItem::kDelayed:
            return PushAfterDelay(reminder);
        default:
            Debug::LogWarningFormat("type error!{0}", reminder.type);
    }
}

bool ThirdPartManager::IsWifi() {
    return Device::Instance().network() == NetworkKind::Local;
}

std::string ThirdPartManager::GetDeviceUUID() {
    Device& device = Device::Instance();
    // The id goes through WithoutId() before it is logged, while the caller gets it unchanged.
    Debug::LogFormat("DeviceUUID is {0}", device.WithoutId(device.id()));
    return device.id();
}

// `login` and `vip` are handed on as references, so whatever the manager writes to them reaches
// the caller.
void ThirdPartManager::InitPrivilege(const std::vector<uint32_t>& granted, uint32_t& login, uint32_t& vip) {
    PlatformPrivilegeManager::Instance().InitPrivilege(granted, login, vip);
}

void ThirdPartManager::FreshPrivilege(uint32_t privilege, bool remove) {
    PlatformPrivilegeManager::Instance().FreshPrivilege(privilege, remove);
}

void ThirdPartManager::SetLoginPrivilege(uint32_t privilege) {
    PlatformPrivilegeManager::Instance().set_LoginPrivilege(privilege);
}

void ThirdPartManager::SetVipPrivilege(uint32_t privilege) {
    PlatformPrivilegeManager::Instance().set_VipPrivilege(privilege);
}

void ThirdPartManager::SignIn(Text accountId) {
    SDKManager::UmengSdk::Instance().signIn(accountId);
}

void ThirdPartManager::Pay(uint32_t rechargeId) {
    SDKManager::PaymentManager::Instance().Pay(rechargeId);
}

void ThirdPartManager::getItemsInfo() {
    SDKManager::LoginManager::Instance().getItemsInfo();
}

void ThirdPartManager::consumeItems() {
    SDKManager::LoginManager::Instance().consumeItems();
}

// SetLevel() ends here too, with the type LEVEL and the level as a text.
void ThirdPartManager::SetStatistics(StatisticsType type, Text data) {
    Debug::LogFormat("SetStatistics type :{0},data {1}", type, data);
}

void ThirdPartManager::OpenPlayerPlat() {
    Debug::Log("OpenPlayerPlat called");
}

}  // namespace hc
