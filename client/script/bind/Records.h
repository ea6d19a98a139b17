// The walker between records of the schema and the scripts' tables, and the module "pb" that scripts encode and decode
// bodies with. A record's table has every field: lists are tables, enumerations numbers, 64-bit numbers decimal texts;
// a nested record that isn't there is nil.
#pragma once

#include "client/script/bind/LuaState.h"

namespace hc {

struct RecordInfo;

void PushRecord(Stack lua, const RecordInfo& info, const void* record);
// Into a fresh record. An unknown field or a wrong type throws ArgumentError, which names record and field.
void ReadRecord(Stack lua, int index, const RecordInfo& info, void* record);

// pb.encode(message, table) and pb.decode(message, body), where a message is its id or its name.
void PushWireModule(Stack lua);
// zarn.proto.msg.RoleInfo.New() and so on, each giving a table with the record's defaults.
void BindRecords(Stack lua);

}  // namespace hc
