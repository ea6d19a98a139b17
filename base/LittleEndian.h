// Writes and reads integers as bytes, the lowest byte first, whatever the machine's own order is.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace hc {

template <std::unsigned_integral T>
void AppendLittleEndian(std::string& out, T value) {
    for (size_t i = 0; i < sizeof(T); ++i) out.push_back(static_cast<char>(value >> (8 * i)));
}

// Returns the number that begins at the index `at`. All its bytes must be there.
template <std::unsigned_integral T>
T ReadLittleEndian(std::string_view bytes, size_t at = 0) {
    T value = 0;
    for (size_t i = 0; i < sizeof(T); ++i) value |= static_cast<T>(T{static_cast<uint8_t>(bytes[at + i])} << (8 * i));
    return value;
}

}  // namespace hc
