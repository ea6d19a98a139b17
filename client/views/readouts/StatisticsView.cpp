/*
 * Sends the main player's points, rebounds, assists and blocks to the HUD, with the achievement
 * derived from them. The constructor sets whether the HUD shows them and sends the first values.
 * After that, goals, blocks and rebounds cause a refresh, which reads all four totals again, so
 * this view keeps no counts of its own.
 */
#include "client/views/readouts/StatisticsView.h"

#include <algorithm>
#include <array>

#include "client/views/MatchView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"

namespace hc {

namespace {

// Returns points, rebounds, assists and blocks.
std::array<uint32_t, 4> StatisticsOf(const Player& player) {
    const PlayerStatistics& own = *player.mStatistics;
    return {own.total_score(), own.data.success_rebound_times, own.data.secondary_attack, own.data.success_block_times};
}

}  // namespace

StatisticsView::StatisticsView(MatchView& matchView) : _match(*matchView.match()), _matchView(matchView) {
    InitAllStatisticsData();
}

void StatisticsView::RegisterListeners() {
    _match.mCurScene->mBasket->AddListener(this, 0);
    for (Player* player : *_match.playerMgr) player->eventHandler->AddListener(this, 0);
}

void StatisticsView::UnregisterListeners() {
    for (Player* player : *_match.playerMgr) player->eventHandler->RemoveListener(this);
    _match.mCurScene->mBasket->RemoveListener(this);
}

bool StatisticsView::EnableStatisticsData() const {
    using enum core::LeagueType;
    constexpr std::array kLeagues = {LT_QUALIFYING, LT_REGULAR, LT_ROOM, LT_WEEKMATCH, LT_TEMPMATCH};
    return _match.KeepsBoxScore() && _match.matchType() != core::MatchType::MT_1V1PLUS &&
           std::ranges::count(kLeagues, _match.leagueType()) > 0;
}

void StatisticsView::InitAllStatisticsData() {
    if (_matchView.m_uiMatch) _matchView.m_uiMatch->EnableStatisticsVisible(EnableStatisticsData());
    UpdateStatistics(true);
}

void StatisticsView::UpdateStatistics(bool init) {
    IMatchUI* const hud = _matchView.m_uiMatch;
    const Player* const me = _matchView.mainRole();
    // The listeners are registered in every kind of match, so matches without these statistics are
    // filtered out here.
    if (!hud || !me || !EnableStatisticsData()) return;
    const auto [points, rebounds, assists, blocks] = StatisticsOf(*me);
    hud->UpdateStatistics(points, rebounds, assists, blocks, init);
    hud->UpdateStatisticsAchieveMent(GetPlayerAchieveMent(*me));
}

// Counts how many of the four numbers reach 10 and casts that count to the enum, whose values must
// therefore match it. For example, 12 points, 10 rebounds and 3 assists give 2, while a single
// such number gives None.
AchieveMent StatisticsView::GetPlayerAchieveMent(const Player& player) {
    const auto doubles = std::ranges::count_if(StatisticsOf(player), [](uint32_t number) { return number >= 10; });
    return doubles < 2 ? AchieveMent::None : static_cast<AchieveMent>(doubles);
}

// The sender isn't checked, so anybody's block or rebound refreshes the numbers. Assists have no
// case here: a new one appears with the next refresh.
void StatisticsView::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (animEvent == AnimEvent::eBlock || animEvent == AnimEvent::eRebound) UpdateStatistics(false);
}

void StatisticsView::OnGoal(UBasket* basket, UBasketball* ball) {
    if (ball->m_actor && _match.curState() != MatchStateType::ePlayerCloseUp) UpdateStatistics(false);
}

}  // namespace hc
