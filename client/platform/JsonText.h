// Reads members of JSON objects. Servers and phones write the same value sometimes as 3 and sometimes as "3". So each
// member is read as a text, and numbers are parsed from the text.
#pragma once

#include <nlohmann/json.hpp>
#include <optional>
#include <string>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"

namespace hc {

// JsonText and JsonNumber return a member's value. They throw FormatError if the member is missing or has the wrong
// type. The message names the member, but doesn't quote its value, which may be a token.
inline std::string JsonText(const nlohmann::json& object, const char* member) {
    const auto value = object.find(member);
    if (value == object.end()) throw FormatError(Format("\"{0}\" is missing", member));
    if (!value->is_string() && !value->is_number())
        throw FormatError(Format("\"{0}\" is neither a text nor a number", member));
    return value->is_string() ? value->get<std::string>() : value->dump();
}

inline int JsonNumber(const nlohmann::json& object, const char* member) {
    const std::optional<int> number = ParseNumber<int>(JsonText(object, member));
    if (!number) throw FormatError(Format("\"{0}\" is no number", member));
    return *number;
}

// Converts a JSON value to text. Never throws an exception: bytes that aren't valid UTF-8 are replaced.
template <class Json>
std::string JsonDump(const Json& value) {
    return value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace hc
