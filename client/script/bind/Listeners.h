// The script functions that are subscribed to native events. The subscriptions are kept here until the script removes
// its function, the event's owner is gone, or the Lua state is closed. If a script has created the event's owner, the
// listener keeps this owner alive. So the script must remove the listener.
#pragma once

#include <vector>

#include "base/TypeInfo.h"
#include "client/script/LuaValue.h"
#include "client/script/bind/LifetimeCheck.h"

namespace hc {

struct Handle;

class Listeners {
public:
    // `event` must be the handle of an event.
    void Add(const Handle& event, const LuaFunction& function);
    // Replaces all listeners of the event, native ones too. An empty function only removes them.
    void Set(const Handle& event, const LuaFunction& function);
    void Remove(const Handle& event, const LuaFunction& function);
    // Removes the functions whose events are gone.
    void Sweep();

private:
    struct Listener {
        const void* event;
        LifetimeCheck lifetime;
        const void* function;
        Subscription subscription;
    };

    std::vector<Listener> m_listeners;
    size_t m_nextSweep = 0;
};

}  // namespace hc
