// Gifts that offer several roles together. The game never loads this table.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

class RoleGiftConfig : public ConfigBase {
public:
    RoleGiftConfig();

    const std::vector<uint32_t>* GetRoleGiftList(uint32_t id) const { return configs.Find(id); }

    OrderedMap<uint32_t, std::vector<uint32_t>> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
