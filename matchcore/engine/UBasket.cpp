/*
 * Turns the ball's reports into the basket's state, events and listener calls. Event subscribers
 * hear of a report before the listeners do. Goals and misses also set the state, which a
 * one-second timer driven by GameUpdate() returns to eNone.
 */
#include "matchcore/engine/UBasket.h"

#include "base/ProfileTool.h"
#include "matchcore/engine/UBasketball.h"

namespace hc {

UBasket::UBasket(const IM::Vector3& basketPos)
    : m_backboard{basketPos + IM::Vector3{{}, IM::Number::Parts(3, 535), IM::Number::Parts(0, 300)},
                  IM::Number::Parts(1, 900), IM::Number::Parts(1, 170)}
    , m_rim{basketPos + IM::Vector3{{}, IM::Number::Parts(3, 100), {}}, IM::Number::Parts(0, 472) * IM::Number::half}
    , m_stateResetTimer(
          IM::Number::one, [this] { m_state = BasketState::eNone; }, 1) {}

void UBasket::SetOutcome(BasketState state) {
    m_state = state;
    // Starts the second anew, so an outcome that follows shortly after another one is also kept
    // for its full time.
    m_stateResetTimer.Reset();
    m_stateResetTimer.stop = false;
}

void UBasket::OnGoal(UBasketball* ball) {
    const ProfileTool section("UBakset.OnGoal");
    SetOutcome(BasketState::eShootGoal);
    onGoal(this, ball);
    m_listeners.Notify(&IListener::OnGoal, this, ball);
}

void UBasket::OnNoGoal(UBasketball* ball) {
    if (ball->m_isDunk) return;  // OnDunk reports a missed dunk
    SetOutcome(BasketState::eShootNoGoal);
    onNoGoal(this, ball);
    m_listeners.Notify(&IListener::OnNoGoal, this, ball);
}

void UBasket::OnRimCollision(UBasketball* ball) {
    onRimCollision(this, ball);
    m_listeners.Notify(&IListener::OnRimCollision, this, ball);
}

void UBasket::OnDunk(UBasketball* ball, bool goal) {
    // Set before the events go out, so that subscribers already see the outcome of the dunk.
    // SetOutcome() below then starts the timer.
    m_state = goal ? BasketState::eDunkGoal : BasketState::eDunkNoGoal;
    (goal ? onGoal : onNoGoal)(this, ball);
    m_listeners.Notify(goal ? &IListener::OnGoal : &IListener::OnNoGoal, this, ball);
    SetOutcome(m_state);
}

}  // namespace hc
