// Converts records of the schema to Lua tables and back. Also contains the module "pb", with which scripts encode and
// decode the bodies of messages. A record's table has every field. Lists are tables, enumerations are numbers, and
// 64-bit numbers are decimal texts. A nested record that is missing is nil.
#pragma once

#include "client/script/bind/LuaState.h"

namespace hc {

struct FieldInfo;
struct RecordInfo;

void PushRecord(Stack lua, const RecordInfo& info, const void* record);
// Reads a table into a new record. Throws ArgumentError, with the names of record and field, for an unknown field or a
// wrong type.
void ReadRecord(Stack lua, int index, const RecordInfo& info, void* record);

// Pushes the value of one field.
void PushField(Stack lua, const FieldInfo& field, const void* record);
// Sets one field of a record to the value on top of the stack, which stays there. nil stands for the field's default.
// Throws the same errors as ReadRecord(), and then leaves the record unchanged.
void SetField(Stack lua, const RecordInfo& info, const FieldInfo& field, void* record);
// Moves all fields of one record to another of the same type.
void MoveFields(const RecordInfo& info, void* record, void* from);

// Pushes a table with pb.encode(message, table) and pb.decode(message, body). `message` is the message's id or name.
void PushWireModule(Stack lua);
// Creates zarn.proto.msg.RoleInfo.New() and similar functions, which return a table with the record's default values.
void BindRecords(Stack lua);

}  // namespace hc
