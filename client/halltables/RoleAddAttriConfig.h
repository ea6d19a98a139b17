// How a role's attributes grow: for each range of levels, which attributes are likely to rise and by how much.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"
#include "stage/maths/Colour.h"

namespace hc {

struct levelInterval {
    uint32_t lowLevel = 0, heighLevel = 0;
};

struct RoleAddAttri {
    int32_t GetIndexByLevel(uint32_t level) const;  // index of the range with `level`; if none has it, 0 (the first)
    // These return the weights and the amounts for a range of levels, or nullptr if there is no such range.
    const Amounts* GetWeightDicByIndex(int32_t index) const;
    const std::vector<float>* GetPointsAttrByIndex(int32_t index) const;

    uint32_t id = 0;
    std::string name;
    std::vector<levelInterval> m_levelInterval;
    std::vector<Amounts> m_weightInterval;
    std::vector<std::vector<float>> m_pointInterval;
    Colour bgColor = {0, 0, 1, 1};
};

class RoleAddAttriConfig : public ConfigBase {
public:
    RoleAddAttriConfig();

    const RoleAddAttri* GetConfigData(uint32_t id) const;

    OrderedMap<uint32_t, RoleAddAttri> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
