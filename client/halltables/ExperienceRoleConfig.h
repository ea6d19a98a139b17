// Trial cards: each lends a role for some days.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct ExperienceRoleData {
    uint32_t id = 0;
    std::string experience_card_name;
    uint32_t role_id = 0;
    uint32_t days_count = 0;
    uint32_t money_type = 0, money_count = 0;  // the card's price
};

class ExperienceRoleConfig : public ConfigBase {
public:
    ExperienceRoleConfig();

    const ExperienceRoleData* GetConfig(uint32_t id) const { return experienceRoleDataConfig.Find(id); }

    OrderedMap<uint32_t, ExperienceRoleData> experienceRoleDataConfig;

private:
    void Read(std::string_view text);
};

}  // namespace hc
