// Converts enumerations to text and back. Each enumeration has one table of names:
//
//     enum class Lock { None, Left, Right };
//     HC_ENUM_NAMES(Lock, None, Left, Right)
//
// Put HC_ENUM_NAMES right after the enumeration, in the same namespace. It can't name an enumeration inside a class, so
// define that one before the class, and add an alias inside: using Side = LockSide. Generated code may instead define
// its own function EnumTable(Lock), which returns the table.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "base/ForEach.h"

namespace hc {

template <class E>
struct EnumEntry {
    E value;
    std::string_view name;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) {
    EnumTable(e).begin();
};

// Returns the member's name, or an empty text if the number isn't a member.
template <NamedEnum E>
constexpr std::string_view EnumName(E value) {
    for (const auto& entry : EnumTable(value)) {
        if (entry.value == value) return entry.name;
    }
    return {};
}

// Returns the member with exactly this name, or nullopt.
template <NamedEnum E>
constexpr std::optional<E> EnumValue(std::string_view name) {
    for (const auto& entry : EnumTable(E{})) {
        if (entry.name == name) return entry.value;
    }
    return std::nullopt;
}

// Returns the member's name, or its number if it has no name. For logs and lists.
template <class E>
requires std::is_enum_v<E> std::string EnumText(E value) {
    if constexpr (NamedEnum<E>) {
        if (const std::string_view name = EnumName(value); !name.empty()) return std::string(name);
    }
    return std::to_string(static_cast<std::underlying_type_t<E>>(value));
}

// The result type of EnumTable(): a view of an enumeration's constant table of names.
template <class E>
class EnumTableView {
public:
    template <size_t N>
    constexpr EnumTableView(const EnumEntry<E> (&entries)[N]) : m_begin(entries), m_end(entries + N) {}
    constexpr const EnumEntry<E>* begin() const { return m_begin; }
    constexpr const EnumEntry<E>* end() const { return m_end; }
    constexpr size_t size() const { return static_cast<size_t>(m_end - m_begin); }

private:
    const EnumEntry<E>* m_begin;
    const EnumEntry<E>* m_end;
};

}  // namespace hc

#define HC_ENUM_ENTRY(type, member) {type::member, #member},
#define HC_ENUM_NAMES(type, ...)                                                                            \
    struct type##NameTable {                                                                                \
        static constexpr ::hc::EnumEntry<type> entries[] = {HC_FOR_EACH(HC_ENUM_ENTRY, type, __VA_ARGS__)}; \
    };                                                                                                      \
    constexpr ::hc::EnumTableView<type> EnumTable(type) {                                                   \
        return type##NameTable::entries;                                                                    \
    }
