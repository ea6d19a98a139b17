// Where the events of a player's clips arrive: each name has its trigger, which acts on the player or passes the event
// on to everybody who listens: match states, views, sound.
#pragma once

#include <functional>

#include "base/ListenerList.h"
#include "base/NameMap.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

struct AnimEventData;

class PlayerActionEventHandler {
public:
    using AnimEvent = hc::AnimEvent;
    using IListener = IActionEventListener;
    using Trigger = std::function<void(const AnimEventData& event)>;

    explicit PlayerActionEventHandler(Player& player);

    const Trigger* GetEventTrigger(Name eventName) const;  // none for a name that nobody handles
    void NotifyAllListeners(AnimEvent animEvent, const AnimEventContext& context = {});

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }

private:
    Player& m_player;
    ListenerList<IListener> m_listeners;
    NameMap<Trigger> m_triggers;
};

}  // namespace hc
