/*
 * Links script functions to native events. Each entry holds the subscription together with the
 * event's address, the function's identity and a copy of the lifetime check, and erasing the entry
 * gives the subscription up. Add sweeps out dead entries as the list grows.
 */
#include "client/script/bind/Listeners.h"

#include <algorithm>

#include "base/Debug.h"
#include "client/script/bind/Calls.h"
#include "client/script/bind/Handles.h"

namespace hc {

namespace {

// Logs an exception in a script's function, so that the event still reaches the other listeners.
struct FencedCallee : Callee {
    explicit FencedCallee(std::shared_ptr<Callee> listener) : callee(std::move(listener)) {}

    void Call(const Signature& signature, void* const* arguments, void* result) override {
        try {
            callee->Call(signature, arguments, result);
        } catch (const std::exception& exception) {
            Debug::LogException(exception);
        }
    }

    const std::shared_ptr<Callee> callee;
};

}  // namespace

void Listeners::Add(const Handle& event, const LuaFunction& function) {
    if (!function) return;
    if (m_listeners.size() >= m_nextSweep) Sweep();
    m_listeners.push_back(
        {event.object, event.lifetime, function.identity(),
         event.type->subscribe(event.object, std::make_shared<FencedCallee>(CalleeOf(function)), false)});
}

void Listeners::Set(const Handle& event, const LuaFunction& function) {
    std::erase_if(m_listeners, [&](const Listener& listener) { return listener.event == event.object; });
    static_cast<void>(event.type->subscribe(event.object, nullptr, true));
    Add(event, function);
}

void Listeners::Remove(const Handle& event, const LuaFunction& function) {
    const auto found = std::ranges::find_if(m_listeners, [&](const Listener& listener) {
        // The address alone could match an entry of a gone event whose place a new one has taken.
        // Only the first match goes, so a function added twice must be removed twice.
        return listener.event == event.object && listener.function == function.identity() && listener.lifetime.holds();
    });
    if (found != m_listeners.end()) m_listeners.erase(found);
}

void Listeners::Sweep() {
    constexpr size_t kFewest = 64;
    std::erase_if(m_listeners, [](const Listener& listener) { return !listener.lifetime.holds(); });
    // With 40 survivors the next sweep comes at 144 entries, so the cost of sweeping stays small
    // per added listener.
    m_nextSweep = m_listeners.size() * 2 + kFewest;
}

}  // namespace hc
