// The stars of a role: what each star costs, and what it adds to the role's attributes. The game never loads this
// table.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct StarAttr {
    uint32_t GetAttrValue(uint32_t attrId) const;

    int32_t id = 0, star = 0;
    Amounts consume, attrs;
};

class StarAttrConfig : public ConfigBase {
public:
    StarAttrConfig();

    const StarAttr* GetStarAttr(int32_t id, int32_t star) const;
    const Amounts* GetAttr(int32_t id, int32_t star) const;

    std::vector<StarAttr> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
