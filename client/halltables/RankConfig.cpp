/*
 * Reads the leaderboards into a list in file order and finds one by its type and sub-type.
 */
#include "client/halltables/RankConfig.h"

#include "base/Find.h"
#include "client/halltables/TableCells.h"

namespace hc {

RankConfig::RankConfig() {
    RegisterFile("Rank", [this](std::string_view text) { Read(text); });
}

void RankConfig::Read(std::string_view text) {
    using Row = cfg::RankConfig;
    static const TableReader<Row> kColumns = {
        {"type", &Row::type},
        {"sub_type", &Row::sub_type},
        {"points_name", LocalisedText(&Row::points_name)},
        {"des", LocalisedText(&Row::des)},
        {"limit_condition", &Row::limit_condition},
        {"default_display", &Row::default_display},
        {"count_range", &Row::count_range},
        {"max_item", &Row::max_item},
        {"max_enable_item", &Row::max_enable_item},
        {"refresh_time", &Row::refresh_time},
        {"click_refresh", &Row::click_refresh},
        {"display_vip", &Row::display_vip},
        {"display_win_times", &Row::display_win_times},
    };
    // If HasRows() is false, `configs` stays as it was.
    if (HasRows(text)) kColumns.Read(text, [this](const Row& board) { configs.push_back(board); });
}

const cfg::RankConfig* RankConfig::GetConfig(msg::RankType rank_type, msg::RankSubType rank_sub_type) const {
    const auto fits = [=](const cfg::RankConfig& board) {
        // The table stores plain numbers, so the enum values are converted before the comparison.
        // Both parts must match, since boards of one type can differ in sub-type alone.
        return board.type == uint32_t(rank_type) && board.sub_type == uint32_t(rank_sub_type);
    };
    // The result points into `configs`. Adding rows can move the vector's storage, so callers must
    // not keep the pointer across another read.
    return OrWarn(FindIf(configs, fits), "No Config : {0} => {1}", rank_type, rank_sub_type);
}

}  // namespace hc
