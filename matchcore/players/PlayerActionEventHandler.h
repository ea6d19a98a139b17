// Handles the events of a player's clips. Each event name has a trigger, which acts on the player or notifies the
// listeners: match states, buffs, views and sound.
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

    const Trigger* GetEventTrigger(Name eventName) const;  // nullptr for an unknown name
    void NotifyAllListeners(AnimEvent animEvent, const AnimEventContext& context = {});

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }

private:
    Player& m_player;
    ListenerList<IListener> m_listeners;
    NameMap<Trigger> m_triggers;
};

}  // namespace hc
