/*
 * Collects the statistics of one match in a Totals that may already hold those of earlier matches.
 * Shots, falls and cuts arrive as events: a Watch for each player notes what a ball would score
 * when it leaves his hand, and OnGoal() counts that if the ball goes in. AfterTurn() looks for
 * players who idle, and AfterMatch() adds the players' own records and the winner. The object has
 * to exist before the first turn, and AfterMatch() belongs after the last one.
 */
#include "tools/matchsim/Scorekeeper.h"

#include <optional>

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc::matchsim {

using IM::Number;
using enum Stat;
using enum PlayerStateType;

namespace {

constexpr int kAfterTheRules = 100;

struct Attempt {
    Stat tried, made;
};

// Judges by the state the player is in at this moment, so it only works while the ball is leaving
// his hand. A pass, or any other state that isn't a shot, gives nullopt. Of the areas, whatever is
// neither far nor middle counts as near.
std::optional<Attempt> AttemptOf(const Player& player) {
    switch (player.m_StateMachine->curStateType()) {
        case eShoot:
            if (player.area == core::Area::eFar) return Attempt{far_shots, far_made};
            if (player.area == core::Area::eMiddle) return Attempt{middle_shots, middle_made};
            return Attempt{near_shots, near_made};
        case eLayup:
            return Attempt{layups, layups_made};
        case eDunk:
        case eFollowingDunk:
        case aAlleyoopDunk:
            return Attempt{dunks, dunks_made};
        default:
            return std::nullopt;
    }
}

}  // namespace

Scorekeeper::Scorekeeper(GameMatch& match, Totals& totals) : m_match(match), m_totals(totals) {
    match.mCurScene->mBasket->AddListener(this, kAfterTheRules);
    // Each Watch registers its own address as a listener, so it must never move. A deque leaves
    // its elements in place when it grows at the end; a vector wouldn't.
    for (Player* player : *match.playerMgr) m_watches.emplace_back(*this, *player);
}

Scorekeeper::Watch::Watch(Scorekeeper& keeper_, Player& player_) : keeper(keeper_), player(player_) {
    player.AddListener(this, kAfterTheRules);
    player.m_StateMachine->AddListener(this, kAfterTheRules);
}

void Scorekeeper::Watch::OnDropBall(UBasketball* ball) {
    // Whatever happens to the ball from now on no longer belongs to the previous shot. This has to
    // come before the return below: otherwise, a pass after a missed shot would leave the old
    // entry in the map.
    keeper.m_ifGoal.erase(ball);
    const std::optional<Attempt> attempt = AttemptOf(player);
    if (!attempt) return;
    keeper.m_totals.Count(attempt->tried);
    keeper.m_ifGoal[ball] = attempt->made;
    // Following dunks and alley-oops are left out here, though they count as dunks above.
    const bool isDrive = player.m_StateMachine->IsIn(eLayup) || player.m_StateMachine->IsIn(eDunk);
    if (isDrive && IM::Vector3::Angle(player.forward(), player.dirToBasket) > Number::FromInt(30)) {
        keeper.m_totals.Count(drives_facing_away);
    }
}

void Scorekeeper::Watch::OnEnterState(PlayerState* lastState, PlayerState* state) {
    if (state->m_eState == eCrossedDown || state->m_eState == eBackDown || state->m_eState == eFallGround) {
        keeper.m_totals.Count(falls);
    }
    if (state->m_eState == eCutIn) keeper.m_totals.Count(cuts);
}

// Counts a ball only once, because a goal that bounces in is reported twice.
void Scorekeeper::OnGoal(UBasket* basket, UBasketball* ball) {
    // A ball without an entry, such as one that was passed last, counts nothing.
    if (const auto flight = m_ifGoal.extract(ball)) m_totals.Count(flight.mapped());
}

void Scorekeeper::AfterTurn() {
    constexpr int32_t kLookEvery = 5;
    constexpr Number kSameSpot = Number::Parts(0, 300);
    constexpr Number kTooLong = Number::FromInt(17);  // seconds; the AI should move a player after 15 at the latest
    const int32_t now = m_match.curGameUpdateID;
    if (now % kLookEvery != 0) return;
    for (Watch& watch : m_watches) {
        // A player who shoots or passes isn't idle, even if he stays in his place.
        const PlayerStateType state = watch.player.m_StateMachine->curStateType();
        // Restarts only the clock. The remembered place stays, so a player who shoots and then
        // remains there idles from this update on.
        if (state == PlayerStateType::eShoot || state == PlayerStateType::ePass) watch.placeUpdate = now;
        // The comparison is with the place where the idling began, not with the last look, so slow
        // steps add up to a move. Outside of ePlaying, place and time are renewed at each look,
        // and breaks don't count as idling.
        const bool isStanding = m_match.curState() == MatchStateType::ePlaying && !MayStandStill(watch.player) &&
                                MatchUtils::HorizonalDistance(watch.place, watch.player.position()) < kSameSpot;
        if (isStanding && m_match.deltaTime * Number::FromInt(now - watch.placeUpdate) < kTooLong) continue;
        // The clock starts again after a standstill is counted, so a player who stands for 40
        // seconds counts twice, at about 17 and 34 seconds.
        if (isStanding) m_totals.Count(standstills);
        watch.place = watch.player.position();
        watch.placeUpdate = now;
    }
}

// Returns whether a player may have a reason to stand still: a person controls him, he guards an opponent, or he waits
// for the ball in a rebound storm.
bool Scorekeeper::MayStandStill(const Player& player) const {
    const core::MatchType mode = m_match.matchType();
    // A defence target matters only while his team defends; in attack, he is expected to move even
    // if he has one.
    const bool isGuarding = player.m_defenseTarget && player.m_team->m_role == MatchRole::eDefense;
    return player.operMode() != PlayerOperMode::AI || isGuarding || mode == core::MatchType::MT_REBOUND_STORM;
}

// Adds whole records, so a second call for the same match would count them twice.
void Scorekeeper::AfterMatch() {
    // The storm modes store their points as rebounds or as blocks.
    const bool areReboundsPoints = m_match.matchType() == core::MatchType::MT_REBOUND_STORM;
    const bool areBlocksPoints = m_match.matchType() == core::MatchType::MT_BLOCK_STORM;
    for (const Player* player : *m_match.playerMgr) {
        const core::MatchRoleData& record = player->mStatistics->data;
        m_totals.Count(steals, record.success_steal_times);
        if (!areBlocksPoints) m_totals.Count(blocks, record.success_block_times);
        if (!areReboundsPoints) m_totals.Count(rebounds, record.success_rebound_times);
        m_totals.Count(assists, record.secondary_attack);
        m_totals.Count(floor_balls, record.floor_ball);
    }
    // A draw adds no win, so the wins of both sides can sum up to less than the number of matches.
    if (m_match.IsDraw()) return;
    ++(m_match.m_homeScore() > m_match.m_awayScore() ? m_totals.homeWins : m_totals.awayWins);
}

}  // namespace hc::matchsim
