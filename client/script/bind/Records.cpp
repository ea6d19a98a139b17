/*
 * Converts between native records and Lua tables by walking the fields that a RecordInfo lists,
 * and gives scripts functions that encode, decode and create records. To encode, a table is read
 * into a new record, which is then turned into bytes; decoding goes the other way. Plain fields
 * pass through PushValue() and ReadValue() with a type from PlainTypeOf(), while fields with
 * `elements` are handled here and may lead back into PushRecord() or ReadFields(). During reading,
 * a path grows and shrinks with the nesting, so that an error can name the field.
 */
#include "client/script/bind/Records.h"

#include <cstring>

#include "client/script/bind/Classes.h"
#include "client/script/bind/Pairs.h"
#include "client/script/bind/Values.h"
#include "schema/Bodies.h"
#include "schema/codec/Codec.h"
#include "schema/config/ConfigRecords.h"
#include "schema/msg/MsgRecords.h"

namespace hc {

namespace {

// MessageAt() accepts a message's name with or without this prefix, but finds a config record only
// if the name has the prefix below.
constexpr std::string_view kMessagePackage = "zarn.proto.msg.";
constexpr std::string_view kConfigPackage = "zarn.proto.config.";
// The key under which a table keeps data that only a newer server understands, so that it can be sent back.
constexpr const char* kUnknownFields = "unknown_fields";

template <class T>
const TypeInfo& OneOrList(const FieldInfo& field) {
    return field.presence == FieldPresence::Repeated ? TypeOf<std::vector<T>>() : TypeOf<T>();
}

// Returns the native type of a field that is a number or a string, or a list of these.
const TypeInfo& PlainTypeOf(const FieldInfo& field) {
    switch (field.kind) {
        case FieldKind::UInt32:
            return OneOrList<uint32_t>(field);
        case FieldKind::UInt64:
            return OneOrList<uint64_t>(field);
        case FieldKind::Float:
            return TypeOf<float>();
        case FieldKind::Double:
            return TypeOf<double>();
        case FieldKind::Bool:
            return TypeOf<bool>();
        case FieldKind::String:
            // A required text is held in an optional, so an empty optional reaches scripts as nil.
            // Other single texts are plain strings.
            if (field.presence == FieldPresence::Required) return TypeOf<std::optional<std::string>>();
            return OneOrList<std::string>(field);
        default:
            return OneOrList<int32_t>(field);
    }
}

// Pushes a field that is reached through `elements`. first() returns the address of the first
// element and sets the count. The elements lie in one row, so the size of a record, or of an
// int32_t for an enumeration, leads from one to the next.
void PushElements(Stack lua, const FieldInfo& field, const void* member) {
    size_t count = 0;
    const auto* const first = static_cast<const char*>(field.elements->first(member, count));
    if (field.presence != FieldPresence::Repeated) {
        return count ? PushRecord(lua, *field.record, first) : lua_pushnil(lua);
    }
    lua_createtable(lua, static_cast<int>(count), 0);
    for (size_t i = 0; i < count; ++i) {
        if (field.record) {
            PushRecord(lua, *field.record, first + i * field.record->size);
        } else {
            lua_pushinteger(lua, EnumNumber(first + i * sizeof(int32_t)));
        }
        lua_rawseti(lua, -2, static_cast<int>(i) + 1);
    }
}

// These functions read the value on top of the stack.
void ReadFields(Stack lua, const RecordInfo& info, void* record, std::string& path);

// Reads one nested record or one member of an enumeration. A text must be the name of a member. A
// number is stored without a check that the enumeration has such a member.
void ReadElement(Stack lua, const FieldInfo& field, void* element, std::string& path) {
    if (field.record) return ReadFields(lua, *field.record, element, path);
    if (lua_type(lua, -1) != LUA_TSTRING) return ReadValue(lua, -1, TypeOf<int32_t>(), element);
    const std::optional<int32_t> member = field.enumeration->value(TextAt(lua, -1));
    if (!member) throw ArgumentError(Format("there is no member {0}", TextAt(lua, -1)));
    std::memcpy(element, &*member, sizeof(*member));
}

void ReadField(Stack lua, const FieldInfo& field, void* member, std::string& path) {
    const bool isList = field.presence == FieldPresence::Repeated;
    if (isList && !lua_istable(lua, -1)) ThrowMismatch(lua, -1, "a list");
    if (!field.elements) {
        if (field.enumeration && !isList) return ReadElement(lua, field, member, path);
        return ReadValue(lua, -1, PlainTypeOf(field), member);
    }
    // add() returns the place for the new element, which is then filled directly. For a single
    // nested record, this creates the record.
    if (!isList) return ReadElement(lua, field, field.elements->add(member), path);
    for (int place = 1, count = static_cast<int>(lua_objlen(lua, -1)); place <= count; ++place) {
        const size_t length = path.size();
        // For the second element, the path ends in "[2]". If reading throws, the path isn't
        // shortened again, so NamingField() still finds the failing element in it.
        path += Format("[{0}]", place);
        lua_rawgeti(lua, -1, place);
        ReadElement(lua, field, field.elements->add(member), path);
        lua_pop(lua, 1);
        path.resize(length);
    }
}

// Reads a table into a record. If this throws an exception, `path` names the field.
void ReadFields(Stack lua, const RecordInfo& info, void* record, std::string& path) {
    if (!lua_istable(lua, -1)) ThrowMismatch(lua, -1, "a table");
    RequireStackSpace(lua);
    const size_t length = path.size();
    ForEachEntry(lua, -1, [&] {
        if (lua_type(lua, -2) != LUA_TSTRING) ThrowMismatch(lua, -2, "a field's name");
        const std::string_view name = TextAt(lua, -2);
        path.append(".").append(name);
        // Only fields that the table contains are touched. The others keep what the record had
        // before, which is the default in a new record.
        if (const FieldInfo* const field = info.Find(name)) {
            ReadField(lua, *field, &field->In<char>(record), path);
        } else if (name == kUnknownFields) {
            ReadValue(lua, -1, TypeOf<std::string>(), &info.UnknownFields(record));
        } else {
            throw ArgumentError("there is no such field");
        }
        path.resize(length);
    });
}

// Runs `read`, which keeps the name of the field that it reads in `path`, and adds that name to its errors.
template <class Read>
void NamingField(const std::string& path, const Read& read) {
    // `path` is a reference to the string that `read` changes, so the handler sees it as it was
    // when the exception was thrown.
    try {
        read();
    } catch (const Error& error) {
        throw ArgumentError(Format("{0}: {1}", path, error.what()));
    }
}

// Finds the description of a message from the first argument of a script's call. Throws
// MissingError if the id or name is unknown, so callers can use the result without a check.
const RecordInfo& MessageAt(Stack lua, int index) {
    const RecordInfo* info = nullptr;
    if (lua_type(lua, index) == LUA_TNUMBER) {
        int32_t id = 0;
        ReadValue(lua, index, TypeOf<int32_t>(), &id);
        info = BodyOf(static_cast<zarn::proto::msg::MsgID>(id));
    } else if (lua_type(lua, index) == LUA_TSTRING) {
        std::string_view name = TextAt(lua, index);
        // "zarn.proto.msg.RoleInfo" and "RoleInfo" therefore lead to the same search for
        // "RoleInfo".
        if (name.starts_with(kMessagePackage)) name.remove_prefix(kMessagePackage.size());
        info =
            name.starts_with(kConfigPackage) ? FindConfigRecord(name.substr(kConfigPackage.size())) : FindMessage(name);
    } else {
        ThrowMismatch(lua, index, "a message's id or name");
    }
    if (!info) throw MissingError(Format("There is no message {0}.", TextAt(lua, index)));
    return *info;
}

int EncodeBody(Stack lua) {
    const RecordInfo& info = MessageAt(lua, 1);
    const AnyRecord record = info.Create();
    // Without a table, the record keeps its defaults and these are encoded.
    if (!lua_isnoneornil(lua, 2)) ReadRecord(lua, 2, info, record.get());
    std::string body;
    // ReadRecord() has already named the record in its own errors, so only errors of the encoder
    // get the name here.
    try {
        EncodeRecord(info, record.get(), body);
    } catch (const Error& error) {
        throw ArgumentError(Format("{0}: {1}", info.name, error.what()));
    }
    PushText(lua, body);
    return 1;
}

int DecodeBody(Stack lua) {
    const RecordInfo& info = MessageAt(lua, 1);
    const AnyRecord record = info.Create();
    try {
        // This check is inside the block so that a body of the wrong type is reported in the same
        // way as one that can't be decoded. A number is refused too, although Lua could convert it
        // to a text.
        if (lua_type(lua, 2) != LUA_TSTRING) ThrowMismatch(lua, 2, "a body");
        DecodeRecord(info, record.get(), TextAt(lua, 2));
    } catch (const Error& error) {
        throw FormatError(Format("{0} can't be decoded: {1}", info.name, error.what()));
    }
    PushRecord(lua, info, record.get());
    return 1;
}

int NewRecord(Stack lua) {
    const auto& info = UpvalueAs<RecordInfo>(lua, 1);
    // The new record lives until the end of this statement. That is long enough, because its
    // values are copied into the table.
    PushRecord(lua, info, info.Create().get());
    return 1;
}

void BindPackage(Stack lua, std::string_view package, std::span<const RecordInfo* const> records) {
    for (const RecordInfo* record : records) {
        PushNamedTable(lua, Format("{0}{1}", package, record->name));
        // The function keeps this bare address as its upvalue, so the RecordInfo must exist for as
        // long as scripts can call New().
        PushAddress(lua, record);
        LuaState::PushFunction<&NewRecord>(lua, 1);
        lua_setfield(lua, -2, "New");
        lua_pop(lua, 1);
    }
}

}  // namespace

void PushRecord(Stack lua, const RecordInfo& info, const void* record) {
    RequireStackSpace(lua);
    lua_createtable(lua, 0, static_cast<int>(info.fields.size()));
    for (const FieldInfo& field : info.fields) {
        PushText(lua, field.name);
        PushField(lua, field, record);
        // If PushField() pushed nil, this leaves the table without that key. A script that walks
        // through the table then doesn't see the field, and ReadFields() leaves its default.
        lua_rawset(lua, -3);
    }
    if (const std::string& unknown = info.UnknownFields(record); !unknown.empty()) {
        PushText(lua, unknown);
        lua_setfield(lua, -2, kUnknownFields);
    }
}

void ReadRecord(Stack lua, int index, const RecordInfo& info, void* record) {
    std::string path(info.name);
    // ReadFields() expects the table on top of the stack, so it gets a copy of the value at
    // `index`.
    lua_pushvalue(lua, index);
    NamingField(path, [&] { ReadFields(lua, info, record, path); });
    lua_pop(lua, 1);
}

void PushField(Stack lua, const FieldInfo& field, const void* record) {
    const void* const member = &field.In<char>(record);
    field.elements ? PushElements(lua, field, member) : PushValue(lua, PlainTypeOf(field), member);
}

// Reads into a separate record, so a value of the wrong type leaves the real record unchanged. The
// caller then transfers the field with MoveField().
AnyRecord ReadOneField(Stack lua, const RecordInfo& info, const FieldInfo& field) {
    AnyRecord record = info.Create();
    std::string path = Format("{0}.{1}", info.name, field.name);
    if (!lua_isnil(lua, -1)) NamingField(path, [&] { ReadField(lua, field, &field.In<char>(record.get()), path); });
    return record;
}

void MoveField(const FieldInfo& field, void* record, void* from) {
    void* const to = &field.In<char>(record);
    void* const value = &field.In<char>(from);
    if (field.elements) return field.elements->move(to, value);
    const TypeInfo& type = PlainTypeOf(field);
    // The optional text that PlainTypeOf() returns for a required field is the type that is
    // expected to have no `assign`, so it is moved by its static type.
    type.assign ? type.assign(to, value) : MoveMember<std::optional<std::string>>(to, value);
}

void PushWireModule(Stack lua) {
    lua_newtable(lua);
    LuaState::SetFunction<&EncodeBody>(lua, "encode");
    LuaState::SetFunction<&DecodeBody>(lua, "decode");
}

void BindRecords(Stack lua) {
    BindPackage(lua, kMessagePackage, MsgRecords());
    BindPackage(lua, kConfigPackage, ConfigRecords());
}

}  // namespace hc
