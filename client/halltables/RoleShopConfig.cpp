/*
 * Reads the offers for recruiting into a map by role id. Each row also carries a small map of its
 * own, from position to team-mate, which GetPosRoleID() searches.
 */
#include "client/halltables/RoleShopConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

namespace {

void ReadTeam(RoleShopData& row, std::string_view cell) {
    // The first part of each pair is the position and becomes the key; the second is the role id
    // that GetPosRoleID() returns.
    ForEachPair(cell, '&', [&](std::string_view position, std::string_view role) {
        row.mapCanChoose.InsertUnique(ParseOr<uint32_t>(position), ParseOr<uint32_t>(role));
    });
}

}  // namespace

uint32_t RoleShopData::GetPosRoleID(uint32_t pos) const {
    return ValueOr(mapCanChoose.Find(pos));
}

RoleShopConfig::RoleShopConfig() {
    RegisterFile("RoleShop", [this](std::string_view text) { Read(text); });
}

void RoleShopConfig::Read(std::string_view text) {
    using Row = RoleShopData;
    // Dates are converted to seconds here, but the price and the recruiting cells stay text, so
    // whoever uses them has to split goods from count.
    static const TableReader<Row> kColumns = {
        {"ID", &Row::role_id},
        {"start_time", LocalDate(&Row::start_time)},
        {"discount_start", LocalDate(&Row::discount_start)},
        {"discount_end", LocalDate(&Row::discount_end)},
        {"discount_price", &Row::discount_price},
        {"recruit_consume", &Row::recruit_consume},
        {"recruit_output", &Row::recruit_output},
        {"isCreateRole", &Row::isCreateRole},
        {"position_team", ReadTeam},
    };
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { configs.InsertUnique(row.role_id, row); });
}

}  // namespace hc
