// A map that any thread may use: each call holds its lock. Kept for code outside this repository: here, only tests use
// it.
#pragma once

#include <mutex>
#include <unordered_map>

namespace hc {

template <class K, class V>
class SafeThreadDictionary {
public:
    size_t Count() const {
        const std::lock_guard guard(syncLock);
        return dict.size();
    }
    bool TryGetValue(const K& key, V& value) const {
        const std::lock_guard guard(syncLock);
        const auto found = dict.find(key);
        value = found == dict.end() ? V() : found->second;
        return found != dict.end();
    }
    // Returns false if the key exists already, and keeps its value.
    bool TryAdd(const K& key, V value) {
        const std::lock_guard guard(syncLock);
        return dict.try_emplace(key, std::move(value)).second;
    }
    bool TryRemove(const K& key, V& oldValue) {
        const std::lock_guard guard(syncLock);
        auto entry = dict.extract(key);
        oldValue = entry ? std::move(entry.mapped()) : V();
        return !entry.empty();
    }

private:
    mutable std::mutex syncLock;
    std::unordered_map<K, V> dict;
};

}  // namespace hc
