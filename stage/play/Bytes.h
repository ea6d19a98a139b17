// Writes and reads the stage's own binary files: plain values one after the other, as they are in memory. The reader
// never reads beyond the end, since a file may be cut off.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Errors.h"

namespace hc {

template <class T>
concept PlainValue = std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>;

class ByteWriter {
public:
    template <PlainValue T>
    void Value(const T& value) {
        m_bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
    }
    void Text(std::string_view text) {
        Value(static_cast<uint32_t>(text.size()));
        m_bytes += text;
    }
    template <PlainValue T>
    void List(const std::vector<T>& list) {
        Value(static_cast<uint32_t>(list.size()));
        m_bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
    }
    std::string Take() { return std::move(m_bytes); }

private:
    std::string m_bytes;
};

// Reads the values that a ByteWriter has written, in the same order. Throws FormatError if the content ends too early.
class ByteReader {
public:
    explicit ByteReader(std::string_view content) : m_rest(content) {}

    bool atEnd() const { return m_rest.empty(); }

    template <PlainValue T>
    T Value() {
        T value;
        std::memcpy(&value, Bytes(sizeof(T)), sizeof(T));
        return value;
    }
    std::string Text() {
        const auto size = Value<uint32_t>();
        return std::string(Bytes(size), size);
    }
    template <PlainValue T>
    std::vector<T> List() {
        const size_t count = Value<uint32_t>();
        const char* const bytes = Bytes(count * sizeof(T));
        std::vector<T> list(count);
        if (count > 0) std::memcpy(static_cast<void*>(list.data()), bytes, count * sizeof(T));
        return list;
    }

private:
    const char* Bytes(size_t count) {
        if (count > m_rest.size()) throw FormatError("The file ends too early.");
        const char* const bytes = m_rest.data();
        m_rest.remove_prefix(count);
        return bytes;
    }

    std::string_view m_rest;
};

}  // namespace hc
