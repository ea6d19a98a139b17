// A callback with many receivers. Add and Set hand out a Subscription that its owner keeps as a member: when
// the owner dies, it is no longer called, at once. A call runs in order of adding over the list as it stood
// when the call began; what is removed meanwhile is still called, what is added is not.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace hc {

// One place in an event's list. Destroying it silences the receiver; Remove() only takes it off the list.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(Subscription&&) = default;
    Subscription& operator=(Subscription&& other) {
        if (this != &other) {
            Silence();
            m_place = std::move(other.m_place);
        }
        return *this;
    }
    ~Subscription() { Silence(); }

    void Remove() {
        if (m_place && m_place->remove) std::exchange(m_place->remove, nullptr)(*m_place);
    }

private:
    template <class... Args>
    friend class Event;

    struct Place {
        std::function<void(Place&)> remove;
        bool silent = false;
    };

    explicit Subscription(std::shared_ptr<Place> place) : m_place(std::move(place)) {}

    void Silence() {
        if (!m_place) return;
        m_place->silent = true;
        Remove();
        m_place.reset();
    }

    std::shared_ptr<Place> m_place;
};

template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    Event() = default;
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    Subscription Add(Handler handler) {
        auto place = std::make_shared<Receiver>();
        place->handler = std::move(handler);
        place->remove = [list = std::weak_ptr<List>(m_list)](Subscription::Place& gone) {
            if (const auto living = list.lock()) living->Remove(gone);
        };
        m_list->Change().push_back(place);
        return Subscription(std::move(place));
    }

    Subscription Set(Handler handler) {
        Clear();
        return Add(std::move(handler));
    }

    void Clear() {
        if (!empty()) m_list->receivers = std::make_shared<Receivers>();
    }

    bool empty() const { return m_list->receivers->empty(); }

    void operator()(Args... args) const {
        const std::shared_ptr<Receivers> now = m_list->receivers;
        for (const auto& receiver : *now) {
            if (!receiver->silent) receiver->handler(args...);
        }
    }

private:
    struct Receiver : Subscription::Place {
        Handler handler;
    };
    using Receivers = std::vector<std::shared_ptr<Receiver>>;

    struct List {
        std::shared_ptr<Receivers> receivers = std::make_shared<Receivers>();

        // A running call walks the old list, so that one is left alone.
        Receivers& Change() {
            if (receivers.use_count() > 1) receivers = std::make_shared<Receivers>(*receivers);
            return *receivers;
        }
        void Remove(const Subscription::Place& gone) {
            const auto isGone = [&](const auto& receiver) { return receiver.get() == &gone; };
            if (std::any_of(receivers->begin(), receivers->end(), isGone)) std::erase_if(Change(), isGone);
        }
    };

    std::shared_ptr<List> m_list = std::make_shared<List>();
};

}  // namespace hc
