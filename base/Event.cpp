/*
 * Manages the receivers' places in a vector that a running call shares and that is therefore
 * replaced or copied, not changed under it. Places point back to their list weakly, so a
 * Subscription can outlive its event.
 */
#include "base/Event.h"

#include <algorithm>

namespace hc {

Subscription& Subscription::operator=(Subscription&& other) {
    if (this != &other) {
        if (m_place) Silence();
        m_place = std::move(other.m_place);
    }
    return *this;
}

void Subscription::Remove() {
    if (!m_place) return;
    // Emptying the pointer first makes a second Remove() do nothing.
    if (const auto living = std::exchange(m_place->list, {}).lock()) living->Remove(*m_place);
}

void Subscription::Silence() {
    // A running call may hold the old vector, which Remove() doesn't touch, so this mark is what
    // stops it.
    m_place->silent = true;
    Remove();
    m_place.reset();
}

std::shared_ptr<Subscription::List> Subscription::List::Make() {
    auto list = std::make_shared<List>();
    list->places = std::make_shared<Places>();
    return list;
}

Subscription Subscription::List::Add(const std::shared_ptr<List>& list, std::shared_ptr<Place> place) {
    place->list = list;
    list->Change().push_back(place);
    return Subscription(std::move(place));
}

void Subscription::List::Clear() {
    if (!places->empty()) places = std::make_shared<Places>();
}

void Subscription::List::Remove(const Place& gone) {
    const auto isGone = [&](const auto& place) { return place.get() == &gone; };
    // After Clear() the place is gone but still points here; testing first avoids a needless copy.
    if (std::any_of(places->begin(), places->end(), isGone)) std::erase_if(Change(), isGone);
}

Subscription::Places& Subscription::List::Change() {
    if (places.use_count() > 1) places = std::make_shared<Places>(*places);
    return *places;
}

}  // namespace hc
