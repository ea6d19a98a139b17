// Functions of the device and of the publisher's services, for the whole client. This class also implements IPublisher:
// the module `account`, which can't include this one, uses the store and the privileges through that interface. Most of
// the publisher's functions do nothing.
#pragma once

#include <cstdint>
#include <string>

#include "base/Singleton.h"
#include "client/account/IPublisher.h"

namespace hc {

struct PushItem;

class ThirdPartManager : public Singleton<ThirdPartManager>, public IPublisher {
public:
    using StatisticsType = PublisherStatistic;
    using Text = const std::string&;

    // Schedules a reminder on the phone. A daily one is scheduled for each of the next seven days. Times in the
    // past are skipped.
    static void SetPush(const PushItem& reminder);

    // --- the device
    static bool IsWifi();
    static bool IsNetworkRestricted() { return false; }
    static std::string GetMobileOper() { return "Editor_WIFI"; }  // the carrier and the type of network
    static std::string GetMobileSystemHardware() { return "Editor"; }
    static std::string GetDeviceUUID();

    // --- passed on to other managers
    void InitPrivilege(const std::vector<uint32_t>& granted, uint32_t& login, uint32_t& vip) override;
    void FreshPrivilege(uint32_t privilege, bool remove) override;
    void SetLoginPrivilege(uint32_t privilege) override;
    void SetVipPrivilege(uint32_t privilege) override;
    void SignIn(Text accountId) override;
    void SetLevel(uint32_t level) override { SetStatistics(StatisticsType::LEVEL, std::to_string(level)); }
    void Pay(uint32_t rechargeId) override;
    void getItemsInfo() override;
    void consumeItems() override;

    // --- the publisher's functions, which do nothing or only write to the log
    void SetStatistics(StatisticsType type, Text data) override;
    void OpenPlayerPlat() override;
    bool EnterServiceQuestion() override { return false; }
    void ConfirmBuy(uint32_t itemId, uint32_t itemNum, uint32_t itemCost) override {}
    void SendGiftExchangeCode(Text giftCode, Text url, Text extendParams) override {}
    void SendGoodsLog(Text updateType, Text itemId, Text itemName, uint32_t itemCount, Text custom) override {}
    void SendPlayerLog(Text propKey, Text propValue, Text rangeAbility) override {}
    void AddCreateNewRoleLog(bool isLogin) override {}
    void SetHpPush() override {}
    void OnApplicationPause(bool pause) {}
    void FRUpdateNetworkState() {}
};

}  // namespace hc
