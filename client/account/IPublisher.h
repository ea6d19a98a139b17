// What the account orders from the phone's store and tells the publisher's services, which stand on a higher floor. It
// reaches them through MainPlayer::ToPublisher. Without one, as in a test of the account alone, all this goes nowhere.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace hc {

enum class PublisherStatistic { LEVEL = 1, DiamondBuy, DiamondFree, GetGold, CommonBuy };

class IPublisher {
public:
    virtual ~IPublisher() = default;

    // Picks the two privileges that count from all that the platform grants.
    virtual void InitPrivilege(const std::vector<uint32_t>& granted, uint32_t& login, uint32_t& vip) = 0;
    // The platform has granted one, or taken it back.
    virtual void FreshPrivilege(uint32_t privilege, bool remove) {}
    virtual void SetLoginPrivilege(uint32_t privilege) {}
    virtual void SetVipPrivilege(uint32_t privilege) {}

    // News of the player, also before the account is filled
    virtual void SignIn(const std::string& accountId) {}
    virtual void SetLevel(uint32_t level) {}
    virtual void SetHpPush() {}

    // The store
    virtual void Pay(uint32_t rechargeId) = 0;
    virtual void getItemsInfo() = 0;
    virtual void consumeItems() = 0;
    virtual void ConfirmBuy(uint32_t itemId, uint32_t itemNum, uint32_t itemCost) = 0;

    // The publisher's desk
    virtual void SendGiftExchangeCode(const std::string& giftCode, const std::string& url,
                                      const std::string& extendParams) = 0;
    virtual void OpenPlayerPlat() = 0;
    virtual bool EnterServiceQuestion() = 0;

    // The publisher's books
    virtual void SendGoodsLog(const std::string& updateType, const std::string& itemId, const std::string& itemName,
                              uint32_t itemCount, const std::string& custom) = 0;
    virtual void SendPlayerLog(const std::string& propKey, const std::string& propValue,
                               const std::string& rangeAbility) = 0;
    virtual void SetStatistics(PublisherStatistic statistic, const std::string& amount) {}
    virtual void AddCreateNewRoleLog(bool isLogin) = 0;
};

}  // namespace hc
