/*
 * Reads the levels of skills into one sorted list per skill id and turns their costs and attribute
 * bonuses into maps. Both public look-ups of pairs go through PairsOf, which checks the level and
 * builds a new map for each call. GetSkillAttrSymbol builds on GetSkillAttr and swaps the
 * attribute ids for symbols from AttrNameConfig.
 */
#include "client/halltables/SkillUpConfig.h"

#include <algorithm>

#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Serves both columns of pairs. It keeps repeated keys in the list; they cause an error later,
// when PairsOf puts them into a map.
CellReader<SkillUpData> Pairs(std::vector<SkillUpConsume> SkillUpData::*list) {
    return [list](SkillUpData& row, std::string_view cell) {
        ForEachPair(cell, '&', [&](std::string_view key, std::string_view value) {
            (row.*list).push_back({ParseOr<uint32_t>(key), ParseOr<uint32_t>(value)});
        });
    };
}

}  // namespace

SkillUpConfig::SkillUpConfig() {
    RegisterFile("SkillUp", [this](std::string_view text) { Read(text); });
}

void SkillUpConfig::Read(std::string_view text) {
    using Row = SkillUpData;
    // The id in the latest row that has one. A row that is too short to have an id adds a level to the same skill.
    int32_t skill = 0;
    // Must not be static: the reader of "id" holds a reference to the local `skill`, which ends
    // with this call.
    const TableReader<Row> columns = {
        {"id", [&skill](Row&, std::string_view cell) { ReadLenient(cell, skill); }},
        {"level", &Row::level},
        {"consume", Pairs(&Row::consume)},
        {"addn_attr", Pairs(&Row::addn_attr)},
        {"switch", [](Row&, std::string_view) {}},  // ignored: levels are found by position, so no row may be dropped
    };
    // `skill` carries over from row to row, so an id of 7 followed by two rows without one gives
    // skill 7 three levels.
    columns.Read(text, [&](const Row& row) { configs.GetOrAdd(skill).push_back(row); });
    // PairsOf finds a level by its position, so the lists have to be in order of level whatever
    // the order in the file. Rows of equal level keep their file order.
    for (auto& [id, levels] : configs) std::ranges::stable_sort(levels, {}, &Row::level);
}

std::optional<Amounts> SkillUpConfig::PairsOf(int32_t id, int32_t level,
                                              std::vector<SkillUpConsume> SkillUpData::*list) const {
    CheckState();
    const auto* levels = configs.Find(id);
    // The lower bound matters as much as the upper one: level 0 would turn into a huge index
    // below. A list of 3 accepts levels 1 to 3, at indexes 0 to 2.
    if (!levels || level < 1 || level > std::ssize(*levels)) return std::nullopt;
    Amounts pairs;
    for (const auto& [key, value] : (*levels)[static_cast<size_t>(level - 1)].*list) pairs.InsertUnique(key, value);
    return pairs;
}

std::optional<Amounts> SkillUpConfig::GetSkillConsume(int32_t id, int32_t level) const {
    return PairsOf(id, level, &SkillUpData::consume);
}

std::optional<Amounts> SkillUpConfig::GetSkillAttr(int32_t id, int32_t level) const {
    return PairsOf(id, level, &SkillUpData::addn_attr);
}

std::optional<OrderedMap<std::string, uint32_t>> SkillUpConfig::GetSkillAttrSymbol(int32_t id, int32_t level) const {
    const auto byId = GetSkillAttr(id, level);
    if (!byId) return std::nullopt;
    const auto* names = ConfigManager::GetConfig<AttrNameConfig>();
    OrderedMap<std::string, uint32_t> bySymbol;
    // Two attribute ids that share a symbol clash here, just as a repeated id does in PairsOf.
    for (const auto& [attr, value] : *byId)
        bySymbol.InsertUnique(std::string(names->GetAttrSymbol(attr).text()), value);
    return bySymbol;
}

}  // namespace hc
