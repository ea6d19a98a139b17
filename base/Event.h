// An event: a callback with any number of receivers. Add and Set return a Subscription, which the receiver keeps as a
// member, so that it unsubscribes when it is destroyed. Receivers are called in the order in which they were added.
//
// The list of receivers may change while the event is being raised. A receiver that is added meanwhile isn't called
// yet. One that is removed with Remove(), Clear() or Set() is still called this time. One whose Subscription is
// destroyed isn't.
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace hc {

// A receiver's entry in an event's list. Destroying it unsubscribes immediately, even while the event is being raised.
// After Remove(), an event that is already being raised still calls the receiver.
class [[nodiscard]] Subscription {
public:
    Subscription() = default;
    Subscription(Subscription&&) = default;
    Subscription& operator=(Subscription&& other);
    ~Subscription() {
        if (m_place) Silence();
    }

    void Remove();

private:
    template <class... Args>
    friend class Event;

    struct List;
    struct Place {
        std::weak_ptr<List> list;  // emptied by Subscription::Remove()
        bool silent = false;
    };
    using Places = std::vector<std::shared_ptr<Place>>;

    // The part of an event that doesn't depend on its arguments, so that it is compiled only once.
    struct List {
        std::shared_ptr<Places> places;

        static std::shared_ptr<List> Make();
        static Subscription Add(const std::shared_ptr<List>& list, std::shared_ptr<Place> place);
        void Clear();
        void Remove(const Place& gone);
        // Returns the list of entries, so that the caller can change it. If the event is being raised, copies the list
        // first, so that the running call isn't affected.
        Places& Change();
    };

    explicit Subscription(std::shared_ptr<Place> place) : m_place(std::move(place)) {}

    void Silence();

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
        auto receiver = std::make_shared<Receiver>();
        receiver->handler = std::move(handler);
        return Subscription::List::Add(m_list, std::move(receiver));
    }

    Subscription Set(Handler handler) {
        Clear();
        return Add(std::move(handler));
    }

    void Clear() { m_list->Clear(); }

    bool empty() const { return m_list->places->empty(); }

    void operator()(Args... args) const {
        const std::shared_ptr<Subscription::Places> now = m_list->places;
        for (const auto& place : *now) {
            if (!place->silent) static_cast<const Receiver&>(*place).handler(args...);
        }
    }

private:
    struct Receiver : Subscription::Place {
        Handler handler;
    };

    std::shared_ptr<Subscription::List> m_list = Subscription::List::Make();
};

}  // namespace hc
