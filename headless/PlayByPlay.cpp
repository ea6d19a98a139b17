/*
 * Listens to the match, its state machine, the basket and the players, and turns their callbacks
 * into sentences. The sentences go through Say, which puts the remaining time and the score in
 * front and hands the line to the sink. The two counters are raised before the sink is checked, so
 * they work without one.
 */
#include "headless/PlayByPlay.h"

#include "base/Format.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

namespace {

std::string_view Distance(core::Area area) {
    switch (area) {
        case core::Area::eFar:
            return "from downtown";
        case core::Area::eMiddle:
            return "from mid-range";
        default:
            return "from close range";
    }
}

std::string Points(int32_t count) {
    return Format(count == 1 ? "{0} point" : "{0} points", count);
}

}  // namespace

// The scene, the basket and the players must exist by now. The loop registers with the players
// whom playerMgr holds at this moment, and nothing here registers with one who is added later.
PlayByPlay::PlayByPlay(GameMatch& match, Sink sink) : m_match(match), m_sink(std::move(sink)) {
    constexpr int kAfterTheRules = 100;
    match.AddListener(this, kAfterTheRules);
    match.m_stateMachine->AddListener(this, kAfterTheRules);
    match.mCurScene->mBasket->AddListener(this, kAfterTheRules);
    for (Player* player : *match.playerMgr) {
        player->eventHandler->AddListener(this, kAfterTheRules);
        player->m_StateMachine->AddListener(this, kAfterTheRules);
    }
}

PlayByPlay::~PlayByPlay() = default;

// Drops the fraction of the remaining seconds: 125.9 becomes 125 and is shown as " 2:05". The
// arguments are evaluated before the sink is checked here, so callbacks that build names for many
// events check the sink themselves first.
template <class... Args>
void PlayByPlay::Say(std::string_view pattern, const Args&... args) {
    if (!m_sink) return;
    const int32_t left = m_match.m_gameTime->remainingTime.truncate();
    m_sink(
        Format("{0,2}:{1:D2}  {2,2} - {3,-2}  ", left / 60, left % 60, m_match.m_homeScore(), m_match.m_awayScore()) +
        Format(pattern, args...));
}

// Returns the player's name and side: "Anvil (home)".
std::string PlayByPlay::Describe(const Player& player) const {
    // The name comes from the roles table. A player with NPC data, or one for whom the table has
    // no row, goes by his m_name instead.
    const RoleBaseData* role = player.isNPCDataSource() ? nullptr : m_match.tables->roles.GetConfigData(player.m_id());
    const std::string name = role ? role->name() : player.m_name;
    return Format("{0} ({1})", name, player.m_team->m_side == TeamSide::eHome ? "home" : "away");
}

// While no team is on offense there is nothing to announce.
void PlayByPlay::OnSwitchRole() {
    if (const Team* offense = m_match.m_offenseTeam()) {
        Say("{0} ball.", offense->m_side == TeamSide::eHome ? "Home" : "Away");
    }
}

void PlayByPlay::OnEnterState(MatchState* lastState, MatchState* state) {
    switch (state->m_eState) {
        case MatchStateType::eTipOff:
            Say("The players walk to the centre for the tip-off.");
            break;
        case MatchStateType::eFoul:
            // The match can enter this state without m_b24TimeUp being set. Such an entry is
            // neither counted nor described.
            if (!m_match.m_gameTime->m_b24TimeUp) break;
            ++shotClockViolations;
            Say("The shot clock runs out.");
            break;
        case MatchStateType::eOverTime:
            Say("Overtime!");
            break;
        case MatchStateType::eOver:
            Say("That's it. Home {0}, away {1}.", m_match.m_homeScore(), m_match.m_awayScore());
            break;
        default:
            break;
    }
}

// Returns early without a sink, because nothing is counted here and the name would be built for
// nothing. States that aren't listed add no line.
void PlayByPlay::OnEnterState(PlayerState* lastState, PlayerState* state) {
    if (!m_sink) return;
    const std::string who = Describe(state->m_player);
    switch (state->m_eState) {
        case PlayerStateType::eCrossOver:
            Say("{0} crosses over.", who);
            break;
        case PlayerStateType::eCutIn:
            Say("{0} cuts to the basket.", who);
            break;
        case PlayerStateType::eCrossed:
            Say("{0} is left standing.", who);
            break;
        case PlayerStateType::eCrossedDown:
        case PlayerStateType::eBackDown:
        case PlayerStateType::eFallGround:
            Say("{0} goes down!", who);
            break;
        case PlayerStateType::eFallLostBall:
            Say("{0} loses the dribble.", who);
            break;
        default:
            break;
    }
}

void PlayByPlay::OnScoreChanged(bool isHome, int32_t delta) {
    const UBasketball* ball = m_match.mCurScene->mBall();
    const Player* shooter = ball ? ball->m_actor : nullptr;
    // Credits the points to the ball's m_actor only if he is on the side that scored. If a home
    // player is the actor but isHome is false, the line names just the away side.
    if (shooter && (shooter->m_team->m_side == TeamSide::eHome) == isHome) {
        const bool isDunk = shooter->m_StateMachine->curStateType() == PlayerStateType::eDunk;
        // Both patterns get the same two arguments, and the numbered placeholders put them in
        // order: "Anvil (home) dunks! 2 points." or "It's in! 2 points for Anvil (home)." The
        // choice depends on the shooter's state at the moment the score changes.
        Say(isDunk ? "{1} dunks! {0}." : "It's in! {0} for {1}.", Points(delta), Describe(*shooter));
    } else {
        Say("{0} for {1}.", Points(delta), isHome ? "home" : "away");  // some modes give points without a shot
    }
}

void PlayByPlay::OnNoGoal(UBasket* basket, UBasketball* ball) {
    if (ball->m_actor && !ball->m_isDunk) Say("No good.");  // OnEvent reports a missed dunk
}

void PlayByPlay::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    const UBasketball* ball = m_match.mCurScene->mBall();
    // Counts before the return below, so a pass counts even without a sink, a ball or a known
    // catcher. The line further down needs all three.
    if (animEvent == AnimEvent::ePass) ++passes;
    if (!m_sink || !ball) return;
    const std::string who = Describe(*sender);
    switch (animEvent) {
        case AnimEvent::ePass:
            if (ball->m_catcher) Say("{0} passes to {1}.", who, Describe(*ball->m_catcher));
            break;
        case AnimEvent::eAlleyoop:
            Say("A lob for {0}!", who);
            break;
        case AnimEvent::eShoot:
            // The sender must be the ball's m_actor, here as for a layup. Otherwise the event
            // passes in silence.
            if (ball->m_actor == sender) Say("{0} shoots {1}...", who, Distance(sender->area));
            break;
        case AnimEvent::eLayup:
            if (ball->m_actor == sender) Say("{0} lays it up...", who);
            break;
        case AnimEvent::eDunk:
            if (ball->m_actor == sender && ball->m_ballState() != BallState::eLoseBall) Say("{0} misses a dunk!", who);
            break;
        case AnimEvent::eRebound:
            // The same event covers both cases, and only the phase of the match tells them apart.
            Say(m_match.curState() == MatchStateType::eTipOff ? "{0} wins the tip-off." : "{0} takes the rebound.",
                who);
            break;
        case AnimEvent::ePickupBall:
            // The player recorded as m_interceptor gets no line here, since eIntercepted has its
            // own.
            if (ball->m_interceptor != sender) Say("{0} picks up the ball.", who);
            break;
        case AnimEvent::eSteal:
            Say("{0} steals the ball!", who);
            break;
        case AnimEvent::eIntercepted:
            Say("{0} cuts off the pass!", who);
            break;
        case AnimEvent::eBlock:
            Say("Blocked by {0}!", who);
            break;
        default:
            break;
    }
}

}  // namespace hc
