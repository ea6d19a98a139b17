// Purchases with real money: the offers of diamonds, and the VIP levels that a player reaches by paying, with the
// privileges of each level.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Goods.h"

namespace hc {

struct VipData {
    uint32_t consume = 0;  // the VIP experience at which the level begins
    uint32_t mail_id = 0;
    uint32_t gift = 0, gift_price = 0, ori_gift_price = 0;
    uint32_t append_sign = 0;  // missed sign-ins that the player can make up for
    uint32_t weeklyAward = 0;  // id of an award pack
    std::vector<uint32_t> vipExclusives;
};

struct VipExclusive {
    uint32_t priv_id = 0;
    std::string desc, icon;
};

struct VipState {};

struct Recharge {
    std::string GetPid() const { return ios_pid.substr(ios_pid.rfind(';') + 1); }

    uint32_t id = 0;
    std::string name, first_intro, intro, des, icon;
    uint32_t recharge = 0;  // price in US cents, only for statistics
    uint32_t diamond = 0, ext_diamond = 0;
    uint32_t recommend = 0;
    int32_t r_life = 0;
    std::string ios_pid, iap_pid, apple_pid, google_pid;  // product ids; only the second and the last are used

    // No table file sets these.
    uint32_t recharge_usd = 0;
    std::string channel_id;
    int32_t start_discount = 0, end_discount = 0, discount = 0, discount_cost = 0;
};

class VipPrivilegeConfig : public ConfigBase {
public:
    VipPrivilegeConfig();

    uint32_t GetVipLevel(uint32_t exp) const;
    // These return nullptr, nullopt or 0 for a level without a row.
    const VipData* GetVipData(uint32_t level) const;
    uint32_t GetAppendSignTimes(uint32_t level) const;
    std::optional<std::vector<VipExclusive>> GetExclusive(uint32_t level) const;
    const cfg::AwardPackConfig* GetWeeklyAward(uint32_t level) const;

    OrderedMap<uint32_t, VipData> Vipdatas;
    OrderedMap<uint32_t, VipExclusive> vipExclusives;
    OrderedMap<uint32_t, Recharge> recharges;
    uint32_t maxVip = 0;

private:
    void ReadLevels(std::string_view text);
    void ReadRecharges(std::string_view text);
    void ReadExclusives(std::string_view text);
};

}  // namespace hc
