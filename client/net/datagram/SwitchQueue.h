// A queue that many threads fill and one thread empties. The consumer takes all items in one call, so producers hardly
// ever have to wait for it.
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

    // Returns all items that were pushed since the last call, in order.
    std::vector<T> Switch() {
        const std::lock_guard lock(m_lock);
        return std::exchange(m_produced, {});
    }

private:
    std::mutex m_lock;
    std::vector<T> m_produced;
};

}  // namespace KcpLink
