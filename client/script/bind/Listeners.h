// The scripts' functions that listen to native events. A script keeps no subscription: they are kept here, until the
// script takes its function back, the event's owner is gone, or the state ends.
#pragma once

#include <vector>

#include "base/TypeInfo.h"
#include "client/script/LuaValue.h"
#include "client/script/bind/LifetimeCheck.h"

namespace hc {

struct Handle;

class Listeners {
public:
    // `event` is the handle of one. Setting replaces all who listen, native ones too; none only clears.
    void Add(const Handle& event, const LuaFunction& function);
    void Set(const Handle& event, const LuaFunction& function);
    void Remove(const Handle& event, const LuaFunction& function);
    // Lets go of the functions whose events are gone.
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
