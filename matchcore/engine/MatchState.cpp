/*
 * Provides what the phases of a match share: delayed actions, permissions of players, and the
 * preparation of a receiver when a pass starts.
 */
#include "matchcore/engine/MatchState.h"

#include "matchcore/ai/AISystem.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"

namespace hc {

MatchState::MatchState(MatchStateMachine& owner, MatchStateType state)
    : m_eState(state), m_match(owner.m_owner), m_stateMachine(owner) {}

bool MatchState::IsCurrent() const {
    return m_stateMachine.m_curState == this;
}

// The test takes place when the time is up, not now. If the phase was left and entered again
// meanwhile, the action still runs. The callback keeps `this`, so the state must outlive it.
void MatchState::AfterIfCurrent(IM::Number seconds, std::function<void()> action) {
    m_match.RunAfter(seconds, [this, action = std::move(action)] {
        if (IsCurrent()) action();
    });
}

void MatchState::Allow(Player& player, bool actions, bool movement, bool pickup) {
    player.set_m_enableAction(actions);
    player.m_enableMovement = movement;
    player.m_enablePickupDetector = pickup;
}

void MatchState::ResetAI(Player& player) {
    if (player.operMode() == PlayerOperMode::AI && player.m_aiMgr) player.m_aiMgr->Reset();
}

void MatchState::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (animEvent != AnimEvent::ePass) return;
    const UBasketball* ball = m_match.mCurScene->mBall();
    // With an interceptor set, the intended receiver isn't told to catch.
    if (ball && !ball->m_interceptor && ball->m_catcher) ball->m_catcher->m_bToCatch = true;
}

}  // namespace hc
