/*
 * Loads the boosts into a map by id. GetType and GetSType share the private Find, which checks the
 * state and logs an unknown id, and they turn its nullptr into 0.
 */
#include "client/halltables/BuffOutFightConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

BuffOutFightConfig::BuffOutFightConfig() {
    RegisterFile("BuffOutFightAttr", [this](std::string_view text) { Read(text); });
}

void BuffOutFightConfig::Read(std::string_view text) {
    // BuffData has no id of its own, so the row adds one while it is read. It becomes the map's
    // key, and only the BuffData part is stored.
    struct Row : BuffData {
        uint32_t id = 0;
    };
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"buff_type", &Row::type},
        {"sub_buff_type", &Row::stype},
        {"buff_goods_id", &Row::goodsId},
        {"buff_coefficient", &Row::coefficient},
        {"event", &Row::bevent},
        {"game_mode", List(&Row::gmode, '&')},
        {"buff_continue", &Row::bcontinue},
        {"can_buff_addup", &Row::baddup},
    };
    // A later row with the same id replaces the earlier one.
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { configs.InsertOrAssign(row.id, row); });
}

uint32_t BuffOutFightConfig::GetType(uint32_t id) const {
    return ValueOr(Find(id), &BuffData::type);
}

uint32_t BuffOutFightConfig::GetSType(uint32_t id) const {
    return ValueOr(Find(id), &BuffData::stype);
}

const BuffOutFightConfig::BuffData* BuffOutFightConfig::Find(uint32_t id) const {
    CheckState();
    return OrError(configs.Find(id), "【配置问题】没有找到对应id:{0}的buff, from 配置文件[BuffOutFightAttr]", id);
}

}  // namespace hc
