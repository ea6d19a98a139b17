// Converts values to text and back, for object templates, animation clips and tools. Specialise TypeText<T> to give a
// type a text form.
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

// The text form of a type. Read accepts what Write returns, and throws FormatError for anything else.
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

// A list in its text form: "1; 2; 3"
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

// Base class for additional information about a type. Only a higher module understands this information: for example,
// how to copy references to scene objects. To provide it, a type's TypeText has a static member `extra` of a derived
// class.
class TypeExtra {
public:
    virtual ~TypeExtra() = default;
};

}  // namespace hc
