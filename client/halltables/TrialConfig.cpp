/*
 * Groups the rows of the table Trial by day, then finds challenges by day and place or adds up
 * their scores. Read uses the day as the map key and stores the rest of the row. Each day's list
 * keeps the order of reading, and GetTrialDataByIndex goes by that position, not by the field
 * index.
 */
#include "client/halltables/TrialConfig.h"

#include <algorithm>
#include <optional>

#include "base/Format.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

constexpr size_t kCountedDays = 7;

struct DayTrial : TrialData {
    uint32_t day = 0;
};

// By default, a "#" in the column "switch" drops the whole row. In this table, it only drops the cells after it.
struct Row : DayTrial {
    std::optional<DayTrial> cutShort;
};

void ReadSwitch(Row& row, std::string_view cell) {
    // The copy holds only the cells read so far; later cells change the row but not the copy.
    if (cell == "#") row.cutShort = DayTrial(row);
}

void ReadTrialLink(Row& row, std::string_view cell) {
    if (!row.cutShort) ReadLink(row.link, cell);
}

}  // namespace

TrialConfig::TrialConfig() {
    RegisterFile("Trial", [this](std::string_view text) { Read(text); });
}

void TrialConfig::Read(std::string_view text) {
    static const TableReader<Row> kColumns = {
        {"day", &Row::day},
        {"id", &Row::id},
        {"index", &Row::index},
        {"icon", &Row::icon},
        {"title", LocalisedText(&Row::title)},
        {"activity", LocalisedText(&Row::activity)},
        {"score", &Row::score},
        {"award_id", &Row::award_id},
        {"showProgress", OrDefault(&Row::showProgress)},
        {"link", ReadTrialLink},
        {"switch", ReadSwitch},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) {
        // A cut row is stored from its copy, any other row from its own fields.
        const DayTrial trial = row.cutShort.value_or(row);
        trialConfig.GetOrAdd(trial.day).push_back(trial);
    });
}

const std::vector<TrialData>* TrialConfig::GetTrialListByDay(uint32_t day) const {
    return OrWarn(trialConfig.Find(day), "没有找到day:{0}对应数据, from 配置文件[Trial]", day);
}

const TrialData* TrialConfig::GetTrialDataByIndex(uint32_t day, int32_t index) const {
    // This must come before the cast below, which would turn -1 into a huge size_t.
    if (index < 1) {
        m_badIndex.Complain(Format("Trials count from 1, not from {0}.", index));
        return nullptr;
    }
    const auto* trials = trialConfig.Find(day);
    // With three trials, index 3 gives place 2, the last one; index 4 gives place 3 and so
    // nullptr.
    const auto place = static_cast<size_t>(index - 1);
    return OrWarn(trials && place < trials->size() ? &(*trials)[place] : nullptr,
                  "没有找到day : {0}对应的数据, from 配置文件[Trial]", day);
}

uint32_t TrialConfig::GetTotalScore() const {
    uint32_t total = 0;
    // Here day is a position in the map, not a key.
    for (size_t day = 0; day < std::min(kCountedDays, trialConfig.size()); ++day) {
        for (const TrialData& trial : trialConfig.At(day).second) total += trial.score;
    }
    return total;
}

}  // namespace hc
