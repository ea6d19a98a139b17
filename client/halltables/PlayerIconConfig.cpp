/*
 * Loads the PlayerIcon table into a map from id to icon, and looks icons up by the exact text of
 * the id.
 */
#include "client/halltables/PlayerIconConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

PlayerIconConfig::PlayerIconConfig() {
    RegisterFile("PlayerIcon", [this](std::string_view text) { Read(text); });
}

void PlayerIconConfig::Read(std::string_view text) {
    struct Row {
        std::string id, icon;
    };
    playerIconConfig.Clear();
    // This reader can't be static like those of other tables, because its columns depend on the
    // text of this call.
    TableReader<Row>{{"ID", &Row::id}}
        .Containing(text, "", &Row::icon)  // all other columns, whatever their names; the last one wins
        .Read(text, [this](const Row& row) { playerIconConfig.InsertIfAbsent(row.id, row.icon); });
}

const std::string* PlayerIconConfig::GetIconByID(const std::string& id) const {
    return OrWarn(playerIconConfig.Find(id), "PlayerIconConfig errno, Can't find Icon:{0}", id);
}

}  // namespace hc
