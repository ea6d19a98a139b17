#include "client/script/bind/SharedRecords.h"

#include "client/script/DetachRecords.h"
#include "client/script/bind/Handles.h"
#include "client/script/bind/Records.h"

namespace hc {

namespace {

struct Original {
    const RecordInfo& info;
    RecordPlace place;
};

// The keys of the only two fields that a script's table itself has.
constexpr char kOriginal = 0;  // the handle of an Original
constexpr char kCopy = 0;      // a table with the record's last known values

constexpr char kAccess = 0;  // the metatable

bool IsSharedRecord(Stack lua, int index) {
    if (!lua_istable(lua, index) || !lua_getmetatable(lua, index)) return false;
    const bool isKnown = PushFromRegistry(lua, &kAccess);
    const bool isOne = isKnown && lua_rawequal(lua, -1, -2);
    lua_pop(lua, isKnown ? 2 : 1);
    return isOne;
}

void PushOwn(Stack lua, int index, const char& key) {
    index = Absolute(lua, index);
    PushAddress(lua, &key);
    lua_rawget(lua, index);
}

// Returns nullptr after the handle was garbage-collected. A finaliser in a script may still use the table.
std::shared_ptr<Original> OriginalAt(Stack lua, int index) {
    PushOwn(lua, index, kOriginal);
    const Handle* const handle = HandleAt(lua, -1);
    auto original = handle ? std::static_pointer_cast<Original>(handle->lifetime.owner) : nullptr;
    lua_pop(lua, 1);
    return original;
}

bool IsList(const FieldInfo& field) {
    return field.presence == FieldPresence::Repeated;
}

const void* NestedRecord(const FieldInfo& field, const void* record) {
    size_t count = 0;
    return record ? field.elements->first(&field.In<char>(record), count) : nullptr;
}

void Share(Stack lua, const RecordInfo& info, RecordPlace place);

// Updates a field of the copy, whose old value is on top of the stack, and leaves the new value there.
void Refresh(Stack lua, int copy, const std::shared_ptr<Original>& original, const FieldInfo& field,
             const void* record) {
    if (!field.record || IsList(field)) {
        PushField(lua, field, record);
    } else if (!NestedRecord(field, record)) {
        lua_pushnil(lua);
    } else if (IsSharedRecord(lua, -1)) {
        return;
    } else {
        if (lua_istable(lua, -1)) {
            lua_pushvalue(lua, -1);
        } else {
            PushField(lua, field, record);
        }
        Share(lua, *field.record,
              {[original, &field] { return const_cast<void*>(NestedRecord(field, original->place.find())); }});
    }
    lua_remove(lua, -2);
    PushText(lua, field.name);
    lua_pushvalue(lua, -2);
    lua_rawset(lua, copy);
}

// __index(table, key)
int GetValue(Stack lua) {
    const auto original = OriginalAt(lua, 1);
    PushOwn(lua, 1, kCopy);
    lua_pushvalue(lua, 2);
    lua_rawget(lua, 3);
    const void* const record = original && lua_type(lua, 2) == LUA_TSTRING ? original->place.find() : nullptr;
    const FieldInfo* const field = record ? original->info.Find(TextAt(lua, 2)) : nullptr;
    if (field) Refresh(lua, 3, original, *field, record);
    return 1;
}

// __newindex(table, key, value)
int SetValue(Stack lua) {
    const auto original = OriginalAt(lua, 1);
    const FieldInfo* const field =
        original && lua_type(lua, 2) == LUA_TSTRING ? original->info.Find(TextAt(lua, 2)) : nullptr;
    if (field) {
        // Looks for the record only now, because reading the value may call functions of the script.
        const AnyRecord read = ReadOneField(lua, original->info, *field);
        if (void* const record = original->place.find()) {
            MoveField(*field, record, read.get());
            // The next access to a nested record makes a new table for it.
            if (field->record && !IsList(*field)) {
                lua_pushnil(lua);
                lua_replace(lua, 3);
            }
        }
    }
    PushOwn(lua, 1, kCopy);
    lua_insert(lua, 2);
    lua_rawset(lua, 2);
    return 0;
}

// __pairs(table). Visits the copy, with the record's current values. If a script has copied the table together with its
// metatable, visits that table itself.
int WalkValues(Stack lua) {
    lua_getglobal(lua, "next");
    PushOwn(lua, 1, kCopy);
    if (lua_isnil(lua, -1)) {
        lua_pushvalue(lua, 1);
        lua_replace(lua, -2);
        return 2;
    }
    const auto original = OriginalAt(lua, 1);
    const void* const record = original ? original->place.find() : nullptr;
    const int copy = lua_gettop(lua);
    for (size_t i = 0; record && i < original->info.fields.size(); ++i) {
        const FieldInfo& field = original->info.fields[i];
        PushText(lua, field.name);
        lua_rawget(lua, copy);
        Refresh(lua, copy, original, field, record);
        lua_pop(lua, 1);
    }
    return 2;
}

// __eq(table, table). Each access returns a new table, so a script's `==` compares the records.
int IsSameRecord(Stack lua) {
    const auto one = OriginalAt(lua, 1);
    const auto other = OriginalAt(lua, 2);
    const void* const record = one && other && &one->info == &other->info ? one->place.find() : nullptr;
    lua_pushboolean(lua, record && record == other->place.find());
    return 1;
}

// Replaces the table on top of the stack, which has the record's values, with a table for scripts.
void Share(Stack lua, const RecordInfo& info, RecordPlace place) {
    const auto original = std::make_shared<Original>(Original{info, std::move(place)});
    lua_createtable(lua, 0, 2);
    lua_insert(lua, -2);
    PushAddress(lua, &kCopy);
    lua_insert(lua, -2);
    lua_rawset(lua, -3);
    PushAddress(lua, &kOriginal);
    PushHandle(lua, TypeOf<Original>(), original.get(), {.owner = original});
    lua_rawset(lua, -3);
    if (!PushFromRegistry(lua, &kAccess)) {
        lua_newtable(lua);
        LuaState::SetFunction<&GetValue>(lua, "__index");
        LuaState::SetFunction<&SetValue>(lua, "__newindex");
        LuaState::SetFunction<&WalkValues>(lua, "__pairs");
        LuaState::SetFunction<&IsSameRecord>(lua, "__eq");
        // What getmetatable() returns. Scripts that copy a table often give the copy the same metatable.
        lua_newtable(lua);
        LuaState::SetFunction<&WalkValues>(lua, "__pairs");
        lua_setfield(lua, -2, "__metatable");
        StoreInRegistry(lua, &kAccess);
    }
    lua_setmetatable(lua, -2);
}

}  // namespace

void DetachRecords() {
    if (const auto state = LuaState::Existing()) state->recordAccess = std::make_unique<Referable>();
}

void PushSharedRecord(Stack lua, const RecordInfo& info, const void* record, RecordPlace place) {
    PushRecord(lua, info, record);
    Share(lua, info, std::move(place));
}

std::shared_ptr<void> SharedRecordAt(Stack lua, int index, const RecordInfo& info) {
    const auto original = IsSharedRecord(lua, index) ? OriginalAt(lua, index) : nullptr;
    return original && &original->info == &info ? original->place.owner : nullptr;
}

}  // namespace hc
