/*
 * Reads the tasks of roles into a map by task id. Preconditions and conditions are only stored
 * here as ids with their values; nothing in this code evaluates them.
 */
#include "client/halltables/RoleTaskConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

RoleTaskConfig::RoleTaskConfig() {
    RegisterFile("RoleTask", [this](std::string_view text) { Read(text); });
}

void RoleTaskConfig::Read(std::string_view text) {
    using Row = RoleTaskData;
    // The list of columns is built on the first read and then reused. It holds pointers to fields,
    // not row data, so reads don't affect each other through it.
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"sequence", &Row::sequence},
        {"name", &Row::name},
        {"is_Recommend", &Row::is_Recommend},
        {"role_id", &Row::role_id},
        {"precondition_id", &Row::precondition_id},
        {"precondition_value", &Row::precondition_value},
        {"condition_id", &Row::condition_id},
        {"condition_value", &Row::condition_value},
        {"proficiency", &Row::proficiency},
        {"progress", &Row::progress},
        {"is_jump", &Row::is_jump},
        {"icon", &Row::icon},
    };
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { configs.InsertUnique(row.id, row); });
}

}  // namespace hc
