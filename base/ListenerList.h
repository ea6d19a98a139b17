// The observers of one object, called in ascending priority, and among equals in the order in which they were added.
// The list doesn't own the listeners. Every listener interface derives from Listener, so that the list can skip
// destroyed ones. The list is iterated by index, and its length is read again each time, so a listener may add and
// remove later ones while it is called. But if it removes itself or an earlier one, the next listener is skipped.
#pragma once

#include <algorithm>
#include <memory>
#include <type_traits>
#include <vector>

#include "base/Debug.h"

namespace hc {

class Listener {
public:
    Listener() = default;
    Listener(const Listener&) {}  // a copy has a life() of its own
    Listener& operator=(const Listener&) { return *this; }
    virtual ~Listener() = default;

    // Expires with this object.
    std::weak_ptr<const void> life() const { return m_life; }
    virtual bool isOnlooker() const { return false; }

private:
    std::shared_ptr<const char> m_life = std::make_shared<const char>();
};

// A listener that only watches: an exception that leaves it is logged, and doesn't reach the code that notified it.
template <class... Interfaces>
class Onlooker : public Interfaces... {
public:
    bool isOnlooker() const final { return true; }
};

template <class T>
class ListenerList {
public:
    void AddListener(T* listener, int priority) {
        if (!listener) {
            Debug::LogWarning("Listener is null.");
            return;
        }
        if (std::any_of(m_entries.begin(), m_entries.end(), [&](const Entry& e) { return e.Is(listener); })) {
            Debug::LogError("Listener already registered.");
        }
        const auto behind = std::upper_bound(m_entries.begin(), m_entries.end(), priority,
                                             [](int p, const Entry& e) { return p < e.priority; });
        m_entries.insert(behind, Entry{priority, listener->isOnlooker(), listener, listener->life()});
    }

    void RemoveListener(T* listener) {
        if (!listener) {
            Debug::LogWarning("Listener is null.");
            return;
        }
        if (std::erase_if(m_entries, [&](const Entry& e) { return e.Is(listener); }) == 0) {
            Debug::LogError("Listener haven't registered.");
        }
    }

    // Calls a function of each listener: Notify(&IListener::OnGoal, ball). Arguments that it takes by value are copied
    // first, so all listeners get the same ones, even if one of them changes the original variables. Reference
    // arguments aren't copied.
    template <class... Params>
    void Notify(void (T::*call)(Params...), std::type_identity_t<Params>... args) const {
        for (size_t i = 0; i < m_entries.size(); ++i) {
            if (m_entries[i].life.expired()) continue;
            const bool isOnlooker = m_entries[i].isOnlooker;
            try {
                (m_entries[i].listener->*call)(args...);
            } catch (const std::exception& exception) {
                if (!isOnlooker) throw;
                Debug::LogError(exception.what());
            }
        }
    }

private:
    struct Entry {
        int priority;
        bool isOnlooker;
        T* listener;
        std::weak_ptr<const void> life;

        // Returns false if the entry's listener is destroyed, since a new listener may have the same address.
        bool Is(const T* other) const { return listener == other && !life.expired(); }
    };

    std::vector<Entry> m_entries;
};

}  // namespace hc
