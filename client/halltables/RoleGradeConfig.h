// The table of role mastery: the grades that a player reaches with a role by playing matches with it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct RoleGradeData {
    uint32_t id = 0;  // role id
    uint32_t grade = 0;
    std::string name, icon;
    uint32_t proficiency = 0;
    uint32_t awardpack_id = 0;
};

class RoleGradeConfig : public ConfigBase {
public:
    RoleGradeConfig();

    // Returns the digits of the role followed by those of the grade: 123 for role 12 and grade 3.
    static uint32_t KeyOf(uint32_t role, uint32_t grade);
    const RoleGradeData* GetConfig(uint32_t idx) const { return configs.Find(idx); }
    uint32_t GetMaxGrade() const;

    OrderedMap<uint32_t, RoleGradeData> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
