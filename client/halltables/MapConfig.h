// Groups of roles that add to an attribute once all of them are owned. No load group has this table.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct MapGroupData {
    uint32_t id = 0;
    std::string groupName, describe;
    std::vector<uint32_t> groupIDs;
    uint32_t attrID = 0, attrNum = 0;
};

class MapConfig : public ConfigBase {
public:
    MapConfig();

    const MapGroupData* GetMapGroupDataByID(uint32_t id) const;
    // For pages of two by two that are filled column by column: the middle two of each four change places.
    void SortMapList(std::vector<uint32_t>& list) const;

    OrderedMap<uint32_t, MapGroupData> mapConfig;
    std::vector<uint32_t> mapConfigList;

private:
    void Read(std::string_view text);
};

}  // namespace hc
