// Groups of roles that raise an attribute once the player owns them all. The game never loads this table.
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
    // Swaps the second and the third of every four entries. This is for pages of two by two entries that are filled
    // column by column: after the swap, the entries are in order row by row.
    void SortMapList(std::vector<uint32_t>& list) const;

    OrderedMap<uint32_t, MapGroupData> mapConfig;
    std::vector<uint32_t> mapConfigList;

private:
    void Read(std::string_view text);
};

}  // namespace hc
