/*
 * Loads the drills and the PracticePve matches into two separate maps by ID. A drill's awards are
 * spread over numbered columns, so its reader first collects them as text in a PractiseRow and
 * pairs them once the row is complete. Only the PractiseData part is then stored.
 */
#include "client/halltables/PractiseConfig.h"

#include <array>

#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

struct PractiseRow : PractiseData {
    std::array<std::string, 3> awardIDs, awardValues;
};

CellReader<PractiseRow> AwardCell(std::array<std::string, 3> PractiseRow::*cells, size_t index) {
    // Ids and values arrive in separate cells, so each one is only put in its slot here. This way
    // the order of the columns doesn't matter.
    return [=](PractiseRow& row, std::string_view cell) { (row.*cells)[index] = cell; };
}

}  // namespace

PractiseConfig::PractiseConfig() {
    RegisterFile("Practice", [this](std::string_view text) { Read(text); });
}

void PractiseConfig::Read(std::string_view text) {
    using Row = PractiseRow;
    static const TableReader<Row> kColumns = {
        {"id", &Row::ID},
        {"type", &Row::type},
        {"diffcult", &Row::diffcult},
        {"title", &Row::title},
        {"intro", &Row::intro},
        {"tips", List(&Row::tips, '&')},
        {"num_practice", &Row::num_total},
        {"num_award", &Row::num_complete},
        {"self", List(&Row::self_id, '&')},
        {"npc", List(&Row::npc_id, '&')},
        {"scene", &Row::scene},
        {"achieved_mic", &Row::complete_sound},
        {"fail_mic", &Row::failed_sound},
        {"award_id1", AwardCell(&Row::awardIDs, 0)},
        {"award_value1", AwardCell(&Row::awardValues, 0)},
        {"award_id2", AwardCell(&Row::awardIDs, 1)},
        {"award_value2", AwardCell(&Row::awardValues, 1)},
        {"award_id3", AwardCell(&Row::awardIDs, 2)},
        {"award_value3", AwardCell(&Row::awardValues, 2)},
        {"is_activity", &Row::is_activity},
    };
    configs.Clear();
    kColumns.Read(text, [this](Row& row) {
        for (size_t i = 0; i < row.awardIDs.size(); ++i) {
            // A slot counts only if both cells are filled: with 1001 and 5 in the first slot, and
            // 1002 without a value in the second, the drill awards just 5 of 1001. If an id is
            // repeated in a row, its first value stays.
            if (row.awardIDs[i].empty() || row.awardValues[i].empty()) continue;
            row.awards.InsertIfAbsent(ParseStrict<uint32_t>(row.awardIDs[i]),
                                      ParseStrict<uint32_t>(row.awardValues[i]));
        }
        // The cast drops the text cells, which have done their work by now.
        configs.InsertIfAbsent(row.ID, static_cast<const PractiseData&>(row));
    });
}

PractiseData* PractiseConfig::GetConfig(uint32_t id) {
    CheckState();
    // This points to the stored row itself, so what one caller writes is seen by later callers
    // until the table is read again.
    return configs.Find(id);
}

PracticePveConfig::PracticePveConfig() {
    RegisterFile("PracticePve", [this](std::string_view text) { Read(text); });
}

void PracticePveConfig::Read(std::string_view text) {
    using Row = PracticePveData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::ID},
        {"gamemode", &Row::gamemode},
        {"awardpack", &Row::awardpack},
    };
    // Here a later row with the same ID replaces the earlier one, whereas the drills keep the
    // first.
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { configs.InsertOrAssign(row.ID, row); });
}

}  // namespace hc
