// Recruiting roles: the date from which each role is available, and its price.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct RoleShopData {
    uint32_t GetPosRoleID(uint32_t pos) const;  // id of the team-mate for `pos` who comes with this role; 0 for none

    uint32_t role_id = 0;
    int64_t start_time = 0, discount_start = 0, discount_end = 0;  // seconds since 1970
    std::string discount_price, recruit_consume, recruit_output;   // "goods:count"
    uint8_t isCreateRole = 0;                                      // 1: a new account may choose this role
    Amounts mapCanChoose;
};

class RoleShopConfig : public ConfigBase {
public:
    RoleShopConfig();

    const RoleShopData* GetConfig(uint32_t role_id) const { return configs.Find(role_id); }

    OrderedMap<uint32_t, RoleShopData> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
