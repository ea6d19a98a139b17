// A buffer that collects received bytes, piece by piece, until it has the expected number.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

namespace ClientGame {

class CBuffer {
public:
    explicit CBuffer(size_t size = 0) : m_size(size) {}

    // Moves the missing bytes from the front of `from` into this buffer. Memory grows with the bytes that have arrived,
    // not with the size that the other side announced.
    void Fill(std::string_view& from) {
        const size_t count = std::min(m_size - m_bytes.size(), from.size());
        m_bytes += from.substr(0, count);
        from.remove_prefix(count);
    }
    bool IsFull() const { return m_bytes.size() == m_size; }

    void Reset(size_t size) {
        m_bytes.clear();
        m_size = size;
    }
    void Assign(std::string bytes) {
        m_bytes = std::move(bytes);
        m_size = m_bytes.size();
    }

    const std::string& GetByteBuffer() const { return m_bytes; }
    // Returns the bytes for scripts, which use them as a string.
    std::string_view GetLuaBuffer() const { return m_bytes; }

private:
    std::string m_bytes;
    size_t m_size;  // expected number of bytes
};

}  // namespace ClientGame
