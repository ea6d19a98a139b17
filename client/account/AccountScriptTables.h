// Lua tables that contain some of the account's records, in the form that scripts expect. Scripts get the same table
// each time, until the account gets a new record.
#pragma once

#include <utility>
#include <vector>

#include "base/Event.h"
#include "client/account/AccountRecords.h"
#include "client/script/LuaValue.h"

namespace hc {

class AccountScriptTables {
public:
    // Fills the table with the record's counts, sums and averages per match.
    static void packMatchInfo(const LuaTable& table, const msg::WeekMatchInfo& record);
    // Stores `record` in `held`, and creates a new table from it. Does nothing if `held` is already this record, so
    // changes inside the record don't reach the table.
    static void Replace(SharedRecord<msg::WeekMatchInfo>& held, SharedRecord<msg::WeekMatchInfo> record,
                        LuaTable& table);
    // Copies the record into the table `firstBoxWin`, and returns this table. Returns an empty LuaTable if `record` is
    // nullptr.
    LuaTable FirstBoxWin(const msg::FirstBoxWinInfo* record);

    LuaTable weekMatch, tempMatch, monthMatch, firstBoxWin;
    // The functions that scripts have registered for midnight. To remove one, a script passes the same function to
    // RemoveOnMidNightCome().
    std::vector<std::pair<LuaFunction, Subscription>> midnightHandlers;
};

}  // namespace hc
