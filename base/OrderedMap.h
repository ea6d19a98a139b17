// A map that is iterated in the order of insertion, for data whose order matters. If a key already has a value,
// InsertIfAbsent() keeps that value, InsertOrAssign() replaces it, and InsertUnique() throws. Adding an entry doesn't
// move the others in memory, but erasing one does.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

namespace detail {

// Text keys can be looked up by a string_view, without creating a string.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const noexcept { return std::hash<std::string_view>()(text); }
};

template <class K>
using KeyHash = std::conditional_t<std::is_same_v<K, std::string>, TextHash, std::hash<K>>;
template <class K>
using KeyEqual = std::conditional_t<std::is_same_v<K, std::string>, std::equal_to<>, std::equal_to<K>>;
template <class K>
using KeyView = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

}  // namespace detail

template <class K, class V>
class OrderedMap {
public:
    using Entry = std::pair<const K, V>;

    // The value that the key has after the insertion, and whether it is the new one.
    struct Inserted {
        V& value;
        bool isNew;
    };

    OrderedMap() = default;
    OrderedMap(const OrderedMap&) = default;
    OrderedMap(OrderedMap&&) = default;
    // Swaps whole containers, because entries have constant keys and can't be assigned.
    OrderedMap& operator=(OrderedMap other) {
        m_entries.swap(other.m_entries);
        m_places.swap(other.m_places);
        return *this;
    }

    // Adds a value, unless the key has one already.
    Inserted InsertIfAbsent(K key, V value) {
        if (V* known = Find(key)) return {*known, false};
        return {Append(std::move(key), std::move(value)), true};
    }

    // Adds a value at the end. If the key already has a value, replaces that, and the entry keeps its position.
    V& InsertOrAssign(K key, V value) {
        if (V* known = Find(key)) return *known = std::move(value);
        return Append(std::move(key), std::move(value));
    }

    // Adds a value. Throws ArgumentError if the key has one already.
    V& InsertUnique(K key, V value) {
        if (Find(key)) throw ArgumentError(Format("The key {0} occurs twice.", KeyText(key)));
        return Append(std::move(key), std::move(value));
    }

    // Returns the key's value. If there is none, adds a default one.
    V& GetOrAdd(detail::KeyView<K> key) {
        if (V* known = Find(key)) return *known;
        return Append(K(key), V());
    }

    V* Find(detail::KeyView<K> key) {
        const auto at = m_places.find(key);
        return at == m_places.end() ? nullptr : &m_entries[at->second].second;
    }
    const V* Find(detail::KeyView<K> key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(detail::KeyView<K> key) const { return Find(key) != nullptr; }

    bool Erase(detail::KeyView<K> key) {
        const auto at = m_places.find(key);
        if (at == m_places.end()) return false;
        const size_t place = at->second;
        m_places.erase(at);
        // Entries have constant keys and can't be assigned, so the remaining ones move to a new deque.
        std::deque<Entry> kept;
        for (size_t i = 0; i < m_entries.size(); ++i) {
            if (i != place) kept.push_back(std::move(m_entries[i]));
        }
        m_entries.swap(kept);
        for (auto& [_, index] : m_places) {
            if (index > place) --index;
        }
        return true;
    }

    void Clear() {
        m_entries.clear();
        m_places.clear();
    }

    size_t size() const { return m_entries.size(); }
    bool empty() const { return m_entries.empty(); }
    Entry& At(size_t place) { return m_entries[place]; }
    const Entry& At(size_t place) const { return m_entries[place]; }
    auto begin() { return m_entries.begin(); }
    auto end() { return m_entries.end(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    V& Append(K key, V value) {
        m_places.emplace(key, m_entries.size());
        return m_entries.emplace_back(std::move(key), std::move(value)).second;
    }

    static std::string KeyText(const K& key) {
        if constexpr (std::is_constructible_v<FormatArg, const K&>) {
            return Format("{0}", key);
        } else {
            return {};
        }
    }

    std::deque<Entry> m_entries;
    std::unordered_map<K, size_t, detail::KeyHash<K>, detail::KeyEqual<K>> m_places;
};

}  // namespace hc
