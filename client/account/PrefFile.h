// The bytes of an account's preferences: one list of cells, in the public binary object format MS-NRBF. Of all that
// the format can say, this one graph is written and nothing else is accepted; so a file never chooses what is built.
//
//     header, library
//     the list     _items (a reference to the array), _size, _version
//     the array    a reference for each cell, then nulls up to the list's capacity
//     each cell    key: a text; value: an Int32, a Single, a text or null
//     end
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace hc {

struct PrefCell {
    using Value = std::variant<std::monostate, int32_t, float, std::string>;

    std::string key;
    Value value;

    friend bool operator==(const PrefCell&, const PrefCell&) = default;
};

std::string EncodePrefFile(const std::vector<PrefCell>& cells);
// Throws FormatError. No count in the file is believed before its bytes were there.
std::vector<PrefCell> DecodePrefFile(std::string_view bytes);

}  // namespace hc
