// What the codec, the scripts and the tools know of a record at run time: its fields by number and by name, and
// where they lie. The generator writes one constant RecordInfo for every record that can travel; a record's type
// shows it as T::Description.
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
#include <vector>

#include "base/EnumNames.h"

namespace hc {

struct RecordInfo;

enum class FieldKind : uint8_t { UInt32, Int32, UInt64, Float, Double, Bool, String, Enum, Record };

enum class FieldPresence : uint8_t {
    Required,  // always written; a text is a std::optional and left out while it has no value
    Optional,  // written when it differs from its default
    Repeated,  // a std::vector; every element is written on its own
};

// The form in which a value travels, as the low three bits of its field's key say it.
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
    std::string_view (*name)(int32_t value);  // empty for a number that is no member
    std::optional<int32_t> (*value)(std::string_view name);
};

// Reaches the elements of a member whose type the codec doesn't know: a std::vector, or a std::optional that holds
// one element or none.
struct ElementAccess {
    const void* (*first)(const void* member, size_t& count);
    void* (*add)(void* member);  // an optional that has its element gives that one
};

struct FieldInfo {
    std::string_view name;
    uint32_t number;
    FieldKind kind;
    FieldPresence presence;
    size_t offset;
    int32_t default_value = 0;  // of an enumeration; everything else starts at zero or empty
    const RecordInfo* record = nullptr;
    const EnumInfo* enumeration = nullptr;  // also of an Int32 that keeps numbers without a member
    const ElementAccess* elements = nullptr;
    uint32_t key = number << 3 | WireTypeOf(kind);  // precedes every value

    // Whether a single field is in its initial state, in which an optional one is not written.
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
    std::string_view name;              // without the package; Outer.Inner for a nested one
    std::span<const FieldInfo> fields;  // in the order of their numbers
    size_t size;
    size_t unknown_fields;  // offset
    void* (*create)();
    void (*destroy)(void* record);

    const FieldInfo* Find(std::string_view field) const;
    AnyRecord Create() const { return {create(), destroy}; }

    // What was read and is no field, as it came.
    std::string& UnknownFields(void* record) const {
        return *reinterpret_cast<std::string*>(static_cast<char*>(record) + unknown_fields);
    }
    const std::string& UnknownFields(const void* record) const { return UnknownFields(const_cast<void*>(record)); }
};

// Enumerations have int32_t as their underlying type, but are a type of their own.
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
    [](void* member) -> void* { return &static_cast<std::vector<T>*>(member)->emplace_back(); }};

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
    }};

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
