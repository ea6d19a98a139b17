// One offer of clothing, and how it relates to the account that is logged in: whether the player owns it, for how long,
// and what it would cost him now.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/halltables/LogOnce.h"

namespace hc {

class Goods;

class FashionShopConfigItem {
public:
    // These read the goods table. For an unknown id, they return 0 or an empty value.
    static uint32_t getGender(uint32_t fashionId);
    static uint32_t getSomatotype(uint32_t fashionId);
    static std::vector<uint32_t> getFashionType(uint32_t fashionId);  // the parts of the body that the item covers
    std::string getSpriteName() const;
    std::string getName() const;
    static std::string getAtlas() { return "Atlas/release_fashionIcon/release_fashionIcon"; }

    // These return the account's own piece of this clothing, and its state. If the account has none, they return
    // nullptr, false or "0".
    Goods* getGood() const;
    bool isMine() const { return getGood() != nullptr; }
    bool isDressOn() const;
    bool isInDate() const;
    bool isForver() const;
    bool isUsed() const;
    std::string getTimeLeftStr() const;

    // These return the durations and the cost of a renewal if the player owns the piece, otherwise of a purchase.
    // getActuallyCost() returns the price, and sets `type` to the currency; both are 0 if `index` is invalid. An
    // expired piece costs as much as a new one.
    const std::vector<uint32_t>& getActualTimeDur() const { return isMine() ? _renewTimeDur : _timeDur; }
    std::vector<uint32_t> getActualDayDur() const;
    uint32_t getActuallyCost(int32_t index, uint32_t& type) const;

    uint32_t _fashionID = 0;
    // Parallel lists: duration in minutes (0 means forever), currency, price, discounted price.
    std::vector<uint32_t> _timeDur, _costType, _costNum, _discountCost;
    std::vector<uint32_t> _renewTimeDur, _renewCostType, _renewCostNum;
    uint32_t _isDiscount = 0, _isNew = 0, _vip = 0;
    int32_t _sortValue = 0;  // offers with a larger value come first
    // Seconds since 1970; 0 if not set.
    int64_t _startTime = 0, _limitTime = 0, _startDiscount = 0, _endDiscount = 0;
    uint32_t open_appraisal = 1;  // 0: hidden if the server is for app store reviewers
    std::string fashion_recommend;

private:
    LogOnce m_badIndex;
};

}  // namespace hc
