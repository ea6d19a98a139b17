/*
 * Copies account records into Lua tables, in two ways. Replace makes a new table when it gets a
 * different record, and fills it with packMatchInfo, so a script that kept the old table still
 * sees the old values. FirstBoxWin creates its table once and writes the record into it in each
 * call, so a script that kept this table sees the new values.
 */
#include "client/account/AccountScriptTables.h"

#include <utility>

#include "client/script/LuaTool.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Standings.h"

namespace hc {

void AccountScriptTables::packMatchInfo(const LuaTable& table, const msg::WeekMatchInfo& record) {
    const std::pair<const char*, uint32_t> counts[] = {
        {"ranking", record.ranking},
        {"ranking_all", record.ranking_all},
        {"score", record.score},
        {"race_times", record.race_times},
        {"win_times", record.win_times},
        {"total_score", record.total_score},
        {"mvp_times", record.mvp_times},
        {"max_winning_streak", record.max_winning_streak},
        {"season", record.season},
        {"score_king", record.score_king},
        {"rebound_king", record.rebound_king},
        {"block_king", record.block_king},
        {"assist_king", record.assist_king},
        {"steal_king", record.steal_king},
    };
    for (const auto& [key, count] : counts) table.Set(key, count);

    // The names are std::string here, unlike above, because the loop puts a prefix before them
    // with `+`.
    const std::pair<std::string, uint32_t> sums[] = {
        {"score", record.add_up_score}, {"block", record.add_up_block},     {"assist", record.add_up_assist},
        {"steal", record.add_up_steal}, {"rebound", record.add_up_rebound},
    };
    for (const auto& [what, sum] : sums) {
        table.Set("add_up_" + what, sum);
        // Without matches the average is 0, which avoids a division by zero. The casts keep the
        // fraction: a sum of 45 in 10 matches gives 4.5.
        table.Set("avg_" + what,
                  record.race_times == 0 ? 0 : static_cast<float>(sum) / static_cast<float>(record.race_times));
    }
}

void AccountScriptTables::Replace(SharedRecord<msg::WeekMatchInfo>& held, SharedRecord<msg::WeekMatchInfo> record,
                                  LuaTable& table) {
    if (record == held) return;
    held = std::move(record);
    // If the new record is nullptr, the table becomes an empty LuaTable, so scripts don't keep
    // getting the previous record's values.
    table = held ? LuaTool::CreateLuaTable() : LuaTable();
    if (held) packMatchInfo(table, *held);
}

LuaTable AccountScriptTables::FirstBoxWin(const msg::FirstBoxWinInfo* record) {
    if (!record) return {};
    if (!firstBoxWin) firstBoxWin = LuaTool::CreateLuaTable();
    firstBoxWin.Set("last_time", record->last_time);
    firstBoxWin.Set("win_count", record->win_count);
    firstBoxWin.Set("award_win_count", LuaTool::toLuaTable(record->award_win_count));
    firstBoxWin.Set("awards", LuaTool::toLuaTable(record->awards));
    return firstBoxWin;
}

}  // namespace hc
