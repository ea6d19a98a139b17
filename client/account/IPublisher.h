// The account's interface to the phone's store and the publisher's services, which are in higher modules.
// MainPlayer::ToPublisher() calls it, or does nothing if there is no publisher, as in a test of the account alone.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace hc {

enum class PublisherStatistic { LEVEL = 1, DiamondBuy, DiamondFree, GetGold, CommonBuy };

class IPublisher {
public:
    virtual ~IPublisher() = default;

    // Sets `login` to the login privilege in `granted`, and `vip` to the highest VIP privilege. If there is none, the
    // variable keeps its value.
    virtual void InitPrivilege(const std::vector<uint32_t>& granted, uint32_t& login, uint32_t& vip) = 0;
    // Called when the platform has granted a privilege or, if `remove` is true, withdrawn it.
    virtual void FreshPrivilege(uint32_t privilege, bool remove) {}
    virtual void SetLoginPrivilege(uint32_t privilege) {}  // called when the account's login privilege changes
    virtual void SetVipPrivilege(uint32_t privilege) {}    // called when the account's VIP privilege changes

    // Called when the player's state changes, possibly before the account is filled
    virtual void SignIn(const std::string& accountId) {}
    virtual void SetLevel(uint32_t level) {}
    virtual void SetHpPush() {}

    // The store
    virtual void Pay(uint32_t rechargeId) = 0;
    virtual void getItemsInfo() = 0;
    virtual void consumeItems() = 0;
    virtual void ConfirmBuy(uint32_t itemId, uint32_t itemNum, uint32_t itemCost) = 0;

    // The publisher's customer service
    virtual void SendGiftExchangeCode(const std::string& giftCode, const std::string& url,
                                      const std::string& extendParams) = 0;
    virtual void OpenPlayerPlat() = 0;
    virtual bool EnterServiceQuestion() = 0;

    // The publisher's logs and statistics
    virtual void SendGoodsLog(const std::string& updateType, const std::string& itemId, const std::string& itemName,
                              uint32_t itemCount, const std::string& custom) = 0;
    virtual void SendPlayerLog(const std::string& propKey, const std::string& propValue,
                               const std::string& rangeAbility) = 0;
    virtual void SetStatistics(PublisherStatistic statistic, const std::string& amount) {}
    virtual void AddCreateNewRoleLog(bool isLogin) = 0;
};

}  // namespace hc
