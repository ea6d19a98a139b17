// The basket: the target of shots, and the source of goal events. Whether a shot goes in is already decided when the
// ball leaves the hand. At the basket, the ball only reports the outcome.
#pragma once

#include <memory>

#include "base/Event.h"
#include "base/ListenerList.h"
#include "matchcore/engine/MatchTasks.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/MatchTypes.h"

namespace hc {

class UBasket {
public:
    using IListener = IBasketListener;

    struct Backboard {
        IM::Vector3 center;
        IM::Number width, height;
    };
    struct Rim {
        IM::Vector3 center;
        IM::Number radius;
    };

    explicit UBasket(const IM::Vector3& basketPos);

    const IM::Vector3& m_vShootTarget() const { return m_rim.center; }
    void GameUpdate(IM::Number deltaTime) { m_stateResetTimer.Update(deltaTime); }

    // The ball calls these functions to report what happens at the basket. A ball that bounces in off the rim or the
    // board reports its goal twice.
    void OnGoal(UBasketball* ball);
    void OnNoGoal(UBasketball* ball);
    void OnRimCollision(UBasketball* ball);
    void OnDunk(UBasketball* ball, bool goal);

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }

    Event<UBasket*, UBasketball*> onGoal;
    Event<UBasket*, UBasketball*> onNoGoal;
    Event<UBasket*, UBasketball*> onRimCollision;

    Backboard m_backboard;
    Rim m_rim;
    BasketState m_state = BasketState::eNone;  // outcome of the last shot or dunk; reset after about a second

private:
    void SetOutcome(BasketState state);

    ListenerList<IListener> m_listeners;
    MatchTimer m_stateResetTimer;
};

}  // namespace hc
