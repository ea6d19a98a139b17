/*
 * Reads the levels into a map and serves their values through Find(), which logs the warning for a
 * missing level. The getters then only choose the fallback value.
 */
#include "client/halltables/RoleLevelConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

namespace {

void ReadFormula(RoleLevel& row, std::string_view cell) {
    // Appends one item for each pair, so goods named twice stay two separate entries.
    ForEachPair(cell, '&', [&](std::string_view goods, std::string_view count) {
        row.listItem.push_back({ParseStrict<uint32_t>(goods), ParseStrict<uint32_t>(count)});
    });
}

void ReadSkillLimit(RoleLevel& row, std::string_view cell) {
    // Each matching column adds one entry, created before its cell is read, so limits keep the
    // order in which the columns are read.
    ReadLenient(cell, row.skill_limit.emplace_back());
}

}  // namespace

RoleLevelConfig::RoleLevelConfig() {
    RegisterFile("RoleLevel", [this](std::string_view text) { Read(text); });
}

void RoleLevelConfig::Read(std::string_view text) {
    using Row = RoleLevel;
    // This reader is not static because Containing() extends it with columns that depend on the
    // text being read.
    TableReader<Row> columns = {
        {"Level", &Row::level},
        {"Exp", &Row::exp},
        {"factor", AllowThousandsSeparators(Lenient(&Row::factor))},
        {"formula", ReadFormula},
    };
    configs.Clear();
    columns.Containing(text, "passive_skill_limit", &ReadSkillLimit).Read(text, [this](const Row& row) {
        // If a level is repeated, its first row wins.
        configs.InsertIfAbsent(row.level, row);
    });
}

const RoleLevel* RoleLevelConfig::Find(uint32_t level) const {
    return OrWarn(configs.Find(level), "【配置问题】没有找到 level ：{0}对应的RoleLevel信息, 配置文件[RoleLevel]",
                  level);
}

float RoleLevelConfig::GetFactor(uint32_t level) const {
    CheckState();
    return ValueOr(Find(level), &RoleLevel::factor, 1);
}

uint32_t RoleLevelConfig::GetMaxExp(uint32_t level) const {
    CheckState();
    return ValueOr(Find(level), &RoleLevel::exp, INT16_MAX);
}

const std::vector<RoleLevelItem>* RoleLevelConfig::GetItem(uint32_t level) const {
    return MemberOf(Find(level), &RoleLevel::listItem);
}

}  // namespace hc
