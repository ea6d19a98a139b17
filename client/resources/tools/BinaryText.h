// Reads and writes texts in the tools' binary files. A text is stored as its length in bytes (a LEB128 number),
// followed by the bytes.
#pragma once

#include <string>
#include <string_view>

#include "stage/play/Bytes.h"

namespace hc {

inline void WriteRaw(ByteWriter& out, std::string_view bytes) {
    for (const char byte : bytes) out.Value(byte);
}

// Throws FormatError if fewer than `count` bytes are left.
inline std::string ReadRaw(ByteReader& in, size_t count) {
    std::string bytes;
    while (bytes.size() < count) bytes += in.Value<char>();
    return bytes;
}

inline void WriteCountedText(ByteWriter& out, std::string_view text) {
    size_t count = text.size();
    for (; count >= 0x80; count >>= 7) out.Value(static_cast<uint8_t>(count | 0x80));
    out.Value(static_cast<uint8_t>(count));
    WriteRaw(out, text);
}

inline std::string ReadCountedText(ByteReader& in) {
    size_t count = 0;
    for (int shift = 0; shift < 35; shift += 7) {
        const auto group = in.Value<uint8_t>();
        count |= size_t{group & 0x7Fu} << shift;
        if (group < 0x80) return ReadRaw(in, count);
    }
    throw FormatError("The length of a text doesn't end.");
}

}  // namespace hc
