// What each level of a skill costs, and what it adds to attributes.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct SkillUpConsume {
    uint32_t key = 0, value = 0;
};

struct SkillUpData {
    int16_t level = 0;
    std::vector<SkillUpConsume> consume, addn_attr;
};

class SkillUpConfig : public ConfigBase {
public:
    SkillUpConfig();

    // A level is a place in the skill's list, from 1 on; none outside of it. A key that stands twice in a cell throws.
    std::optional<Amounts> GetSkillConsume(int32_t id, int32_t level) const;
    std::optional<Amounts> GetSkillAttr(int32_t id, int32_t level) const;
    std::optional<OrderedMap<std::string, uint32_t>> GetSkillAttrSymbol(int32_t id, int32_t level) const;

    OrderedMap<int32_t, std::vector<SkillUpData>> configs;

private:
    void Read(std::string_view text);
    std::optional<Amounts> PairsOf(int32_t id, int32_t level, std::vector<SkillUpConsume> SkillUpData::*list) const;
};

}  // namespace hc
