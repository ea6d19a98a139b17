// The file format of an account's preferences: one list of cells, in the public binary format MS-NRBF. Only the object
// graph below is written and accepted, although the format allows others. So a file can't make the program create other
// objects.
//
//     header, library
//     the list     _items (a reference to the array), _size, _version
//     the array    a reference for each cell, then nulls up to the list's capacity
//     each cell    key: a string; value: an Int32, a Single, a string or null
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
// Throws FormatError if the file's structure differs from the description at the top of this header. A wrong count in
// the file can't cause a large allocation, because memory grows only with the bytes that were read.
std::vector<PrefCell> DecodePrefFile(std::string_view bytes);

}  // namespace hc
