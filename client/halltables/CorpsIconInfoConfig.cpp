/*
 * Reads the CorpsIcon table into CorpsIconInfos and looks up a crest there by its id.
 */
#include "client/halltables/CorpsIconInfoConfig.h"

#include "base/Find.h"
#include "matchcore/config/TableReader.h"

namespace hc {

CorpsIconInfoConfig::CorpsIconInfoConfig() {
    RegisterFile("CorpsIcon", [this](std::string_view text) { Read(text); });
}

void CorpsIconInfoConfig::Read(std::string_view text) {
    using Row = CorpsIconInfo;
    static const TableReader<Row> kColumns = {{"id", &Row::id}, {"icon", &Row::icon}};
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { CorpsIconInfos.push_back(row); });
}

const CorpsIconInfo* CorpsIconInfoConfig::GetCorpsIconInfoByID(uint32_t id) const {
    CheckState();
    // Unlike the lookup in CorpsGradeConfig, this one adds no warning of its own when the id has
    // no row.
    return FindBy(CorpsIconInfos, &CorpsIconInfo::id, id);
}

}  // namespace hc
