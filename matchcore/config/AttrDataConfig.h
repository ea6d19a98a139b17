// The table RobotAttr: the skills of robot opponents, by their level, winning streak and position. It contains no
// attributes.
#pragma once

#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "matchcore/config/RobotRecords.h"

namespace hc {

class AttrDataConfig : public ConfigBase {
public:
    AttrDataConfig();

    std::vector<RobotAttrData> robotAttrDatas;

private:
    void ReadConfigTxt(std::string_view text);
};

}  // namespace hc
