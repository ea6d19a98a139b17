// The text forms of values, as templates, clips and tools write them. A type of our own gets one by a TypeText<T>.
#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/EnumNames.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Name.h"
#include "base/ParseNumber.h"
#include "base/Text.h"

namespace hc {

// The text form of a type, both ways. Write reads what Read wrote; Read throws FormatError on anything else.
template <class T>
struct TypeText;

template <NumberType T>
struct TypeText<T> {
    static std::string Write(const T& value) { return Format("{0}", value); }
    static T Read(std::string_view text) { return ParseStrict<T>(text); }
};
template <>
struct TypeText<bool> {
    static std::string Write(const bool& value) { return value ? "true" : "false"; }
    static bool Read(std::string_view text) {
        if (text == "true") return true;
        if (text == "false") return false;
        throw FormatError(Format("\"{0}\" is neither true nor false", text));
    }
};
template <>
struct TypeText<std::string> {
    static std::string Write(const std::string& value) { return value; }
    static std::string Read(std::string_view text) { return std::string(text); }
};
[[noreturn]] void ThrowNoMember(std::string_view text);
template <NamedEnum T>
struct TypeText<T> {
    static std::string Write(const T& value) { return EnumText(value); }
    static T Read(std::string_view text) {
        for (const auto& entry : EnumTable(T{})) {
            if (entry.name == text) return entry.value;
        }
        ThrowNoMember(text);
    }
};
template <>
struct TypeText<Name> {
    static std::string Write(const Name& value) { return value.text(); }
    static Name Read(std::string_view text) { return Name(text); }
};

// "1; 2; 3"
template <class T>
requires NumberType<T> || NamedEnum<T> || std::same_as<T, std::string>
struct TypeText<std::vector<T>> {
    static std::string Write(const std::vector<T>& values) {
        std::string text;
        for (const T& value : values) text += (&value == values.data() ? "" : "; ") + TypeText<T>::Write(value);
        return text;
    }
    static std::vector<T> Read(std::string_view text) {
        std::vector<T> values;
        if (Trim(text).empty()) return values;
        for (const std::string_view part : Split(text, ';')) values.push_back(TypeText<T>::Read(Trim(part)));
        return values;
    }
};

template <class T>
concept HasTextForm = requires(const T& value) {
    TypeText<T>::Write(value);
};

// What a higher room must know of a type beyond its text, such as that it points to other objects: a static
// member `extra` of the type's TypeText, of a class derived from this one.
class TypeExtra {
public:
    virtual ~TypeExtra() = default;
};

}  // namespace hc
