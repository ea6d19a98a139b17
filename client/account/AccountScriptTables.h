// The account's records that scripts read as tables of their own shape. Such a table lasts, so a script may keep it.
#pragma once

#include <utility>
#include <vector>

#include "base/Event.h"
#include "client/account/AccountRecords.h"
#include "client/script/LuaValue.h"

namespace hc {

class AccountScriptTables {
public:
    // Counts, and averages for a match.
    static void packMatchInfo(const LuaTable& table, const msg::WeekMatchInfo& record);
    // Only another record brings a new table; changes inside the held one don't show.
    static void Replace(SharedRecord<msg::WeekMatchInfo>& held, SharedRecord<msg::WeekMatchInfo> record,
                        LuaTable& table);
    // Always the same table, filled anew. None without a record.
    LuaTable FirstBoxWin(const msg::FirstBoxWinInfo* record);

    LuaTable weekMatch, tempMatch, monthMatch, firstBoxWin;
    // A script takes his handler back by the function itself.
    std::vector<std::pair<LuaFunction, Subscription>> midnightHandlers;
};

}  // namespace hc
