// All players of a match, in order of creation. Updates run in this order, too. A player's index is his index in this
// list.
#pragma once

#include <memory>
#include <vector>

#include "matchcore/fixmath/Number.h"
#include "matchcore/terms/PlayerTypes.h"

namespace hc {

class GameMatch;
class Player;
class Team;
struct TeamMember;

class PlayerManager {
public:
    PlayerManager();
    ~PlayerManager();

    Player* CreatePlayer(const TeamMember& memberConfig, Team* team, GameMatch* match);
    void RemoveAllPlayers();

    const std::vector<Player*>& players() const { return m_Players; }
    auto begin() const { return m_Players.begin(); }
    auto end() const { return m_Players.end(); }
    int GetPlayerCount() const { return static_cast<int>(m_Players.size()); }
    Player* GetPlayerByIndex(int index) const;    // nullptr for an invalid index
    int PlayerIndex(const Player* player) const;  // -1 if he isn't in this match

    // Disables the m_moveCollider of a player and that of his direct opponent if `bIsolated`, otherwise enables both.
    void IsolateCollision(Player* isoPlayer, bool bIsolated);
    void GameLateUpdate(IM::Number dt);
    // Marks the leaders in points, assists, rebounds, steals and blocks. Called at the end of a match.
    void RefreshKings();

private:
    void RefreshKing(StatisticsType type);

    std::vector<std::unique_ptr<Player>> m_owned;
    std::vector<Player*> m_Players;
};

}  // namespace hc
