// All players of a match, in order of creation. A player's place here is his index: it decides who is updated first.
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
    Player* GetPlayerByIndex(int index) const;    // none beyond the last
    int PlayerIndex(const Player* player) const;  // -1 for a stranger

    // Lets the player and his opponent pass through others, or not.
    void IsolateCollision(Player* isoPlayer, bool bIsolated);
    void GameLateUpdate(IM::Number dt);
    // Marks who leads in each statistic. At the end of a match.
    void RefreshKings();

private:
    void RefreshKing(StatisticsType type);

    std::vector<std::unique_ptr<Player>> m_owned;
    std::vector<Player*> m_Players;
};

}  // namespace hc
