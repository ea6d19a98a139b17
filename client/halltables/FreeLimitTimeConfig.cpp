/*
 * Reads the limits into a map by id, replacing the whole map on each read. A row combines a list
 * of leagues with a range of scores, which one cell holds and ReadScores splits into two fields.
 */
#include "client/halltables/FreeLimitTimeConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Reads a range such as "100&500".
void ReadScores(FreeLimitTimeData& row, std::string_view cell) {
    std::string_view least, most;
    // "100&500" sets `minLimit` to 100 and `maxLimit` to 500. A cell that can't be split leaves
    // both as they are.
    if (!SplitPair(cell, '&', least, most)) return;
    ReadLenient(least, row.minLimit);
    ReadLenient(most, row.maxLimit);
}

}  // namespace

FreeLimitTimeConfig::FreeLimitTimeConfig() {
    RegisterFile("FreeLimitTime", [this](std::string_view text) { Read(text); });
}

void FreeLimitTimeConfig::Read(std::string_view text) {
    using Row = FreeLimitTimeData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"league_types", List(&Row::leagueTypes, '&')},
        {"scores", ReadScores},
    };
    cfgDict.Clear();
    kColumns.Read(text, [this](const Row& row) { cfgDict.InsertOrAssign(row.id, row); });
}

const FreeLimitTimeData* FreeLimitTimeConfig::GetCfg(uint32_t id) const {
    CheckState();
    return cfgDict.Find(id);
}

}  // namespace hc
