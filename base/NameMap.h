// A map with Name keys, for all that a match looks up during a turn: attributes, animation clips, key frames. It is
// usually filled while loading or when a match is built. A look-up searches a small table of numbers, and neither
// compares texts nor allocates. Entries are walked in the order of insertion. Adding an entry may move the others in
// memory.
#pragma once

#include <bit>
#include <cstdint>
#include <utility>
#include <vector>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Name.h"

namespace hc {

template <class V>
class NameMap {
public:
    struct Entry {
        Name key;
        V value;
    };

    // Adds a value and returns true. If the key already has a value, keeps that and returns false.
    bool InsertIfAbsent(Name key, V value) {
        if (Find(key)) return false;
        Append(key, std::move(value));
        return true;
    }
    // Adds a value. Throws ArgumentError if the key has one already.
    V& InsertUnique(Name key, V value) {
        if (Find(key)) throw ArgumentError(Format("The key {0} occurs twice.", key));
        return Append(key, std::move(value));
    }
    // Returns the key's value. If there is none, adds a default one.
    V& GetOrAdd(Name key) {
        if (V* known = Find(key)) return *known;
        return Append(key, V());
    }

    V* Find(Name key) {
        if (m_entries.empty()) return nullptr;
        for (uint32_t slot = Slot(key);; slot = (slot + 1) & m_mask) {
            const uint32_t place = m_places[slot];
            if (place == 0) return nullptr;
            if (m_entries[place - 1].key == key) return &m_entries[place - 1].value;
        }
    }
    const V* Find(Name key) const { return const_cast<NameMap*>(this)->Find(key); }
    bool Contains(Name key) const { return Find(key) != nullptr; }
    // Returns the key's value, or `fallback`.
    V Get(Name key, V fallback = V()) const {
        const V* known = Find(key);
        return known ? *known : fallback;
    }

    // Allocates memory for `count` entries, so that adding them doesn't.
    void Reserve(size_t count) {
        m_entries.reserve(count);
        if (count * 2 > m_places.size()) Spread(std::bit_ceil(count * 2));
    }

    void Clear() {
        m_entries.clear();
        m_places.clear();
        m_mask = 0;
    }
    size_t size() const { return m_entries.size(); }
    bool empty() const { return m_entries.empty(); }
    auto begin() { return m_entries.begin(); }
    auto end() { return m_entries.end(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    // Spreads neighbouring ids, such as those of names from one table, over the slots.
    uint32_t Slot(Name key) const { return (key.id() * 2654435769u >> 12) & m_mask; }

    V& Append(Name key, V value) {
        m_entries.push_back({key, std::move(value)});
        // At most half of the slots are used, so that every search ends soon.
        if (m_entries.size() * 2 > m_places.size()) {
            Spread(std::bit_ceil(m_entries.size() * 4));
        } else {
            Place(static_cast<uint32_t>(m_entries.size()) - 1);
        }
        return m_entries.back().value;
    }

    void Spread(size_t places) {
        m_places.assign(places, 0);
        m_mask = static_cast<uint32_t>(places) - 1;
        for (uint32_t i = 0; i < m_entries.size(); ++i) Place(i);
    }

    void Place(uint32_t entry) {
        uint32_t slot = Slot(m_entries[entry].key);
        while (m_places[slot] != 0) slot = (slot + 1) & m_mask;
        m_places[slot] = entry + 1;
    }

    std::vector<Entry> m_entries;
    std::vector<uint32_t> m_places;  // an entry's index + 1, or 0 for a free slot
    uint32_t m_mask = 0;
};

}  // namespace hc
