/*
 * Creates, owns and looks up the players of a match, and finds the leaders in its statistics. Each
 * player is held twice: m_owned keeps him alive, and m_Players gives plain pointers for iteration.
 * Both lists are filled and emptied together, so they have to stay in step.
 */
#include "matchcore/engine/PlayerManager.h"

#include <algorithm>

#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerCollider.h"

namespace hc {

PlayerManager::PlayerManager() = default;
PlayerManager::~PlayerManager() = default;

Player* PlayerManager::CreatePlayer(const TeamMember& memberConfig, Team* team, GameMatch* match) {
    // The count before the insertion becomes the new player's index, so the first one gets 0.
    auto player = std::make_unique<Player>(memberConfig, team, GetPlayerCount());
    player->SetMatch(match);
    m_Players.push_back(player.get());
    m_owned.push_back(std::move(player));
    return m_Players.back();
}

void PlayerManager::RemoveAllPlayers() {
    // All players are released before the first is destroyed, so the other objects still exist
    // during each Release().
    for (Player* player : m_Players) player->Release();
    m_Players.clear();
    m_owned.clear();
}

Player* PlayerManager::GetPlayerByIndex(int index) const {
    return index >= 0 && index < GetPlayerCount() ? m_Players[static_cast<size_t>(index)] : nullptr;
}

int PlayerManager::PlayerIndex(const Player* player) const {
    const auto at = std::find(begin(), end(), player);
    return at == end() ? -1 : static_cast<int>(at - begin());
}

void PlayerManager::IsolateCollision(Player* isoPlayer, bool bIsolated) {
    isoPlayer->m_moveCollider->enabled = !bIsolated;
    if (isoPlayer->m_defenseTarget) isoPlayer->m_defenseTarget->m_moveCollider->enabled = !bIsolated;
}

void PlayerManager::GameLateUpdate(IM::Number dt) {
    // Indexing remains valid if an update adds a player, whereas an iterator could be invalidated
    // when the vector grows.
    for (size_t i = 0; i < m_Players.size(); ++i) m_Players[i]->GameLateUpdate(dt);
}

void PlayerManager::RefreshKings() {
    for (int type = 0; type < static_cast<int>(StatisticsType::Max); ++type) RefreshKing(StatisticsType{type});
}

void PlayerManager::RefreshKing(StatisticsType type) {
    // Relies on the order of the enum: types after Ground have no leader.
    if (type > StatisticsType::Ground) return;
    uint32_t most = 0;
    for (const Player* player : m_Players) most = std::max(most, player->mStatistics->GetStatValue(type));
    // Without this, everyone would be a leader with a value of 0.
    if (most == 0) return;
    for (Player* player : m_Players) {
        // Ties share the title: with 12, 12 and 9, the first two players are marked.
        if (player->mStatistics->GetStatValue(type) == most) player->mStatistics->SetStatKing(type, 1);
    }
}

}  // namespace hc
