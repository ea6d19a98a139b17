// The levels of skills: what each costs, and what it adds to attributes.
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

    // `level` is a position in the skill's list, counted from 1. These return nullopt outside the list, and throw if a
    // cell has the same key twice.
    std::optional<Amounts> GetSkillConsume(int32_t id, int32_t level) const;
    std::optional<Amounts> GetSkillAttr(int32_t id, int32_t level) const;
    std::optional<OrderedMap<std::string, uint32_t>> GetSkillAttrSymbol(int32_t id, int32_t level) const;

    OrderedMap<int32_t, std::vector<SkillUpData>> configs;

private:
    void Read(std::string_view text);
    std::optional<Amounts> PairsOf(int32_t id, int32_t level, std::vector<SkillUpConsume> SkillUpData::*list) const;
};

}  // namespace hc
