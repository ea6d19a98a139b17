// Appends values to a string in the wire format. It writes straight into space that it has reserved. For a turn's
// messages, this is several times as fast as appending byte by byte.
#pragma once

#include <protozero/varint.hpp>

#include <algorithm>
#include <bit>
#include <cstring>
#include <string>
#include <string_view>

namespace hc {

class BodyWriter {
public:
    explicit BodyWriter(std::string& body) : m_body(body), m_kept(body.size()) { Grow(0); }
    // Removes what was written after the last Finish().
    ~BodyWriter() { m_body.resize(m_kept); }
    BodyWriter(const BodyWriter&) = delete;
    BodyWriter& operator=(const BodyWriter&) = delete;

    void Finish() { m_kept = Size(); }

    void Varint(uint32_t key, uint64_t value) {
        Reserve(2 * protozero::max_varint_length);
        Put(key);
        Put(value);
    }

    // Writes a number of fixed size as it is in memory, because all our machines are little-endian.
    template <class T>
    void Fixed(uint32_t key, T value) {
        static_assert(std::endian::native == std::endian::little);
        Reserve(protozero::max_varint_length + sizeof(value));
        Put(key);
        std::memcpy(m_at, &value, sizeof(value));
        m_at += sizeof(value);
    }

    void Text(uint32_t key, std::string_view text) {
        Varint(key, text.size());
        Bytes(text);
    }

    void Bytes(std::string_view bytes) {
        if (bytes.empty()) return;
        Reserve(bytes.size());
        std::memcpy(m_at, bytes.data(), bytes.size());
        m_at += bytes.size();
    }

    // Begin and End enclose data that is preceded by its length. Begin leaves one byte for the length; if it needs
    // more, End moves the data.
    size_t Begin(uint32_t key) {
        Varint(key, 0);
        return Size();
    }
    void End(size_t begin) {
        const size_t length = Size() - begin;
        const auto more = length < 0x80 ? 0 : static_cast<size_t>(protozero::length_of_varint(length)) - 1;
        if (more) {
            Reserve(more);
            std::memmove(m_body.data() + begin + more, m_body.data() + begin, length);
        }
        m_at = m_body.data() + begin - 1;
        Put(length);
        m_at += length;
    }

private:
    size_t Size() const { return static_cast<size_t>(m_at - m_body.data()); }

    void Reserve(size_t count) {
        if (static_cast<size_t>(m_end - m_at) < count) Grow(count);
    }

    [[gnu::noinline]] void Grow(size_t count) {
        const size_t size = m_at ? Size() : m_kept;
        m_body.resize(std::max(2 * m_body.size(), size + count + 512));
        m_at = m_body.data() + size;
        m_end = m_body.data() + m_body.size();
    }

    void Put(uint64_t value) {
        char* at = m_at;  // a local copy, since the compiler must assume that writing a byte changes m_at
        for (; value >= 0x80; value >>= 7) *at++ = static_cast<char>(value | 0x80);
        *at++ = static_cast<char>(value);
        m_at = at;
    }

    std::string& m_body;
    size_t m_kept;  // size of the body at the last Finish()
    char* m_at = nullptr;
    char* m_end = nullptr;
};

}  // namespace hc
