// Records that belong to the account, as scripts see them. A script gets a table through which it reads and sets the
// record's own numbers, texts, flags and nested records. Lists are copies, as everywhere: to change one, the script
// assigns it again.
//
// The table never uses a record that is gone. It then keeps the last values that it knows.
#pragma once

#include <functional>
#include <memory>

#include "client/script/bind/LuaState.h"

namespace hc {

struct RecordInfo;

struct RecordPlace {
    std::function<void*()> find;    // returns the record's current address, or nullptr if it is gone
    std::shared_ptr<void> owner{};  // keeps the record alive, if it can be shared
};

void PushSharedRecord(Stack lua, const RecordInfo& info, const void* record, RecordPlace place);
// Returns the record if the value at `index` is the table of such a record that can be shared. Otherwise nullptr.
std::shared_ptr<void> SharedRecordAt(Stack lua, int index, const RecordInfo& info);

}  // namespace hc
