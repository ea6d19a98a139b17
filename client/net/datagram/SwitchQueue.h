// Hands things from any thread to the one that consumes them. Producers wait for nothing but each other and the
// moment of switching.
#pragma once

#include <mutex>
#include <utility>
#include <vector>

namespace KcpLink {

template <class T>
class SwitchQueue {
public:
    void Push(T item) {
        const std::lock_guard lock(m_lock);
        m_produced.push_back(std::move(item));
    }

    // All that was pushed since the last call, in its order.
    std::vector<T> Switch() {
        const std::lock_guard lock(m_lock);
        return std::exchange(m_produced, {});
    }

private:
    std::mutex m_lock;
    std::vector<T> m_produced;
};

}  // namespace KcpLink
