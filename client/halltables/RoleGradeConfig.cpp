/*
 * Loads the grades of all roles into one map, whose key combines role and grade. GetConfig()
 * therefore needs a key from KeyOf(), not a plain role id.
 */
#include "client/halltables/RoleGradeConfig.h"

#include <algorithm>

#include "base/Format.h"
#include "matchcore/config/TableReader.h"

namespace hc {

RoleGradeConfig::RoleGradeConfig() {
    RegisterFile("RoleGrade", [this](std::string_view text) { Read(text); });
}

void RoleGradeConfig::Read(std::string_view text) {
    using Row = RoleGradeData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"grade", &Row::grade},
        {"name", &Row::name},
        {"icon", &Row::icon},
        {"proficiency", &Row::proficiency},
        {"awardpack_id", &Row::awardpack_id},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) { configs.InsertUnique(KeyOf(row.id, row.grade), row); });
}

uint32_t RoleGradeConfig::KeyOf(uint32_t role, uint32_t grade) {
    // Joins the numbers as text and parses the result: role 101 and grade 5 give "1015", then
    // 1015.
    return ParseOr<uint32_t>(Format("{0}{1}", role, grade));
}

uint32_t RoleGradeConfig::GetMaxGrade() const {
    uint32_t highest = 0;
    // Key order says nothing about the highest grade: 131 is above 124, yet its grade is 1, not 4.
    // An empty table gives 0.
    for (const auto& [key, row] : configs) highest = std::max(highest, row.grade);
    return highest;
}

}  // namespace hc
