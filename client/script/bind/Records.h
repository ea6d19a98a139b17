// Converts records of the schema to Lua tables and back. Also contains the module "pb", with which scripts encode and
// decode the bodies of messages. A record's table has every field. Lists are tables, enumerations are numbers, and
// 64-bit numbers are decimal texts. A nested record that is missing is nil.
#pragma once

#include "client/script/bind/LuaState.h"
#include "schema/codec/RecordInfo.h"

namespace hc {

void PushRecord(Stack lua, const RecordInfo& info, const void* record);
// Reads a table into a new record. Throws ArgumentError, with the names of record and field, for an unknown field or a
// wrong type.
void ReadRecord(Stack lua, int index, const RecordInfo& info, void* record);

// Pushes the value of one field.
void PushField(Stack lua, const FieldInfo& field, const void* record);
// Reads the value on top of the stack as one field of a new record. nil stands for the field's default. Throws the same
// errors as ReadRecord().
AnyRecord ReadOneField(Stack lua, const RecordInfo& info, const FieldInfo& field);
// Moves one field from one record to another of the same type.
void MoveField(const FieldInfo& field, void* record, void* from);

// Pushes a table with pb.encode(message, table) and pb.decode(message, body). `message` is the message's id or name.
void PushWireModule(Stack lua);
// Creates zarn.proto.msg.RoleInfo.New() and similar functions, which return a table with the record's default values.
void BindRecords(Stack lua);

}  // namespace hc
