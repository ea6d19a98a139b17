/*
 * Loads the groups of the Map table, keeps their ids in table order as well, and rearranges lists
 * for display.
 */
#include "client/halltables/MapConfig.h"

#include <algorithm>

#include "client/common/Texts.h"
#include "client/halltables/TableCells.h"

namespace hc {

MapConfig::MapConfig() {
    RegisterFile("Map", [this](std::string_view text) { Read(text); });
}

void MapConfig::Read(std::string_view text) {
    using Row = MapGroupData;
    static const TableReader<Row> kColumns = {
        {"id", Strict(&Row::id)},
        {"squad_name", LocalisedText(&Row::groupName)},
        {"squad_ids", StrictList(&Row::groupIDs, '&')},
        {"attr_id", Strict(&Row::attrID)},
        {"attr_num", Strict(&Row::attrNum)},
        {"describe", &Row::describe},
    };
    kColumns.ReadXml(text, [this](Row& group) {
        // The text is replaced before the insertion, since the map's entry is made from the group
        // as it is at that point.
        group.describe = CommonFunction::GetConstString(group.describe);
        mapConfig.InsertUnique(group.id, group);
        mapConfigList.push_back(group.id);
    });
}

const MapGroupData* MapConfig::GetMapGroupDataByID(uint32_t id) const {
    CheckState();
    return mapConfig.Find(id);
}

void MapConfig::SortMapList(std::vector<uint32_t>& list) const {
    CheckState();
    // With a to h, the swaps at i = 1 and i = 5 give a c b d e g f h. The bound is a sum because
    // size() - 2 would wrap round for an empty list.
    for (size_t i = 1; i + 2 < list.size(); i += 4) std::swap(list[i], list[i + 1]);
}

}  // namespace hc
