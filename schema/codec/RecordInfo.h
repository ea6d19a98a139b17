// Describes records at run time, for the codec, scripts and tools: their fields with name, number, type and offset. The
// generator writes a constant RecordInfo, T::Description, for each record T that can be sent or stored.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/EnumNames.h"

namespace hc {

struct RecordInfo;

enum class FieldKind : uint8_t { UInt32, Int32, UInt64, Float, Double, Bool, String, Enum, Record };

enum class FieldPresence : uint8_t {
    Required,  // always written, except a string or record that is nullopt
    Optional,  // written only if its value isn't the default
    Repeated,  // a std::vector; each element is written separately
};

// How a value is encoded on the wire. The low three bits of a field's key are a WireType.
enum WireType : uint32_t { WIRE_VARINT = 0, WIRE_FIXED64 = 1, WIRE_LENGTH = 2, WIRE_FIXED32 = 5 };

constexpr WireType WireTypeOf(FieldKind kind) {
    switch (kind) {
        case FieldKind::Float:
            return WIRE_FIXED32;
        case FieldKind::Double:
            return WIRE_FIXED64;
        case FieldKind::String:
        case FieldKind::Record:
            return WIRE_LENGTH;
        default:
            return WIRE_VARINT;
    }
}

struct EnumInfo {
    std::string_view (*name)(int32_t value);  // empty if no member has the number
    std::optional<int32_t> (*value)(std::string_view name);
};

// Gives access to the elements of a field if the codec doesn't know their C++ type. The field is a std::vector, or a
// std::optional, which has one element or none.
struct ElementAccess {
    const void* (*first)(const void* member, size_t& count);
    void* (*add)(void* member);              // returns a new element, or the value that a std::optional already has
    void (*move)(void* member, void* from);  // replaces all elements with those of another such field
};

template <class Member>
void MoveMember(void* member, void* from) {
    *static_cast<Member*>(member) = std::move(*static_cast<Member*>(from));
}

struct FieldInfo {
    std::string_view name;
    uint32_t number;
    FieldKind kind;
    FieldPresence presence;
    size_t offset;
    int32_t default_value = 0;  // only for enumerations; all other fields start at zero or empty
    const RecordInfo* record = nullptr;
    // The field's enumeration, or nullptr. If `kind` is Int32, the field may also hold a number without a name.
    const EnumInfo* enumeration = nullptr;
    const ElementAccess* elements = nullptr;        // only for records, and for lists of enumeration values
    uint32_t key = number << 3 | WireTypeOf(kind);  // precedes each of the field's values on the wire

    // Returns whether the field has its default value. Not for lists.
    bool IsDefault(const void* holder) const;

    template <class T>
    const T& In(const void* holder) const {
        return *reinterpret_cast<const T*>(static_cast<const char*>(holder) + offset);
    }
    template <class T>
    T& In(void* holder) const {
        return *reinterpret_cast<T*>(static_cast<char*>(holder) + offset);
    }
};

// A record whose type is known at run time only.
using AnyRecord = std::unique_ptr<void, void (*)(void*)>;

struct RecordInfo {
    std::string_view name;              // without the package; Outer.Inner for a nested record
    std::span<const FieldInfo> fields;  // in the order of their numbers
    size_t size;
    size_t unknown_fields;  // offset of the record's member `unknown_fields`
    void* (*create)();
    void (*destroy)(void* record);

    const FieldInfo* Find(std::string_view field) const;
    AnyRecord Create() const { return {create(), destroy}; }

    // Returns the encoded fields that were read but aren't in the schema.
    std::string& UnknownFields(void* record) const {
        return *reinterpret_cast<std::string*>(static_cast<char*>(record) + unknown_fields);
    }
    const std::string& UnknownFields(const void* record) const { return UnknownFields(const_cast<void*>(record)); }
};

// Returns the number of an enumeration value. Copies the bytes, because C++ doesn't allow reading the value through a
// pointer to int32_t.
inline int32_t EnumNumber(const void* enumeration) {
    int32_t value;
    std::memcpy(&value, enumeration, sizeof(value));
    return value;
}

template <NamedEnum E>
inline constexpr EnumInfo enum_info = {[](int32_t value) { return EnumName(static_cast<E>(value)); },
                                       [](std::string_view name) -> std::optional<int32_t> {
                                           const std::optional<E> member = EnumValue<E>(name);
                                           return member ? std::optional(static_cast<int32_t>(*member)) : std::nullopt;
                                       }};

template <class Member>
inline constexpr ElementAccess element_access = {};

template <class T>
inline constexpr ElementAccess element_access<std::vector<T>> = {
    [](const void* member, size_t& count) -> const void* {
        const auto& list = *static_cast<const std::vector<T>*>(member);
        count = list.size();
        return list.data();
    },
    [](void* member) -> void* { return &static_cast<std::vector<T>*>(member)->emplace_back(); },
    &MoveMember<std::vector<T>>};

template <class T>
inline constexpr ElementAccess element_access<std::optional<T>> = {
    [](const void* member, size_t& count) -> const void* {
        const auto& held = *static_cast<const std::optional<T>*>(member);
        count = held.has_value();
        return held ? &*held : nullptr;
    },
    [](void* member) -> void* {
        auto& held = *static_cast<std::optional<T>*>(member);
        return held ? &*held : &held.emplace();
    },
    &MoveMember<std::optional<T>>};

template <class T>
constexpr RecordInfo Describe(std::string_view name, std::span<const FieldInfo> fields) {
    static_assert(std::is_standard_layout_v<T>, "fields are reached by their offset");
    return {name,
            fields,
            sizeof(T),
            offsetof(T, unknown_fields),
            []() -> void* { return new T(); },
            [](void* record) { delete static_cast<T*>(record); }};
}

}  // namespace hc
