// A ring buffer of fixed capacity that reuses its elements. What they own, such as the bytes of a packet, then needs no
// new memory while a conversation runs.
#pragma once

#include <cassert>
#include <cstddef>
#include <vector>

namespace KcpLink {

template <class T>
class ReliableRingBuffer {
public:
    explicit ReliableRingBuffer(size_t capacity, const T& element = T()) : m_slots(capacity, element) {}

    size_t Count() const { return m_count; }
    bool Empty() const { return m_count == 0; }
    bool Full() const { return m_count == m_slots.size(); }

    // Adds an element, and returns it so that the caller can fill it. It may still have the content of an earlier
    // element. The buffer must not be full.
    T& Push() {
        assert(!Full());
        ++m_count;
        return Tail();
    }
    void Pop() {
        assert(!Empty());
        m_first = (m_first + 1) % m_slots.size();
        --m_count;
    }
    void Clear() { m_count = 0; }

    // Index 0 is the oldest element.
    T& operator[](size_t i) { return m_slots[(m_first + i) % m_slots.size()]; }
    const T& operator[](size_t i) const { return m_slots[(m_first + i) % m_slots.size()]; }
    T& Top() { return (*this)[0]; }
    const T& Top() const { return (*this)[0]; }
    T& Tail() { return (*this)[m_count - 1]; }

private:
    std::vector<T> m_slots;
    size_t m_first = 0;
    size_t m_count = 0;
};

}  // namespace KcpLink
