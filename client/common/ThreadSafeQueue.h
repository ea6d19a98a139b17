// A queue that any thread may use: each call holds its lock. Kept for code outside this repository: here, only tests
// use it.
#pragma once

#include <deque>
#include <mutex>
#include <vector>

#include "base/Errors.h"

namespace hc {

template <class T>
class ThreadSafeQueue {
public:
    size_t Count() const {
        const std::lock_guard guard(syncLock);
        return queue.size();
    }
    void Enqueue(T item) {
        const std::lock_guard guard(syncLock);
        queue.push_back(std::move(item));
    }
    // Throws MissingError when it is empty.
    T Peek() const {
        const std::lock_guard guard(syncLock);
        if (queue.empty()) throw MissingError("Queue empty.");
        return queue.front();
    }
    bool Dequeue(T& item) {
        const std::lock_guard guard(syncLock);
        if (queue.empty()) {
            item = T();
            return false;
        }
        item = std::move(queue.front());
        queue.pop_front();
        return true;
    }
    void Clear() {
        const std::lock_guard guard(syncLock);
        queue.clear();
    }
    std::vector<T> CopyToArray() const {
        const std::lock_guard guard(syncLock);
        return {queue.begin(), queue.end()};
    }
    static std::deque<T> InitFromArray(const std::vector<T>& values) { return {values.begin(), values.end()}; }

private:
    mutable std::mutex syncLock;
    std::deque<T> queue;
};

}  // namespace hc
