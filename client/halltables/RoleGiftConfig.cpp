/*
 * Reads the gifts into a map from gift id to the ids of its roles.
 */
#include "client/halltables/RoleGiftConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

RoleGiftConfig::RoleGiftConfig() {
    RegisterFile("RoleGift", [this](std::string_view text) { Read(text); });
}

void RoleGiftConfig::Read(std::string_view text) {
    struct Row {
        uint32_t id = 0;
        std::vector<uint32_t> roles;
    };
    // The three numbered role columns share one callback, which ignores the column's number and
    // appends each id to the same list.
    TableReader<Row>{{"id", Strict(&Row::id)}}
        .Numbered("role", 3,
                  [](Row& row, int, std::string_view cell) { row.roles.push_back(ParseStrict<uint32_t>(cell)); })
        .Read(text, [this](const Row& row) { configs.InsertUnique(row.id, row.roles); });
}

}  // namespace hc
