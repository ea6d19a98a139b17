// One side of a match: its players in a fixed order (centre first, point guard last), and whether it attacks.
#pragma once

#include <string>
#include <vector>

#include "matchcore/fixmath/Number.h"
#include "matchcore/terms/MatchTypes.h"

namespace hc {

class Player;

class Team {
public:
    using Side = TeamSide;

    explicit Team(TeamSide side) : m_side(side) {}

    const std::vector<Player*>& members() const { return m_members; }
    auto begin() const { return m_members.begin(); }
    auto end() const { return m_members.end(); }
    void AddMember(Player* player) { m_members.push_back(player); }
    void RemoveMember(Player* player) { std::erase(m_members, player); }
    void Clear() { m_members.clear(); }

    Player* GetMember(int idx) const;  // nullptr for an invalid index
    int GetMemberCount() const { return static_cast<int>(m_members.size()); }
    int GetRealMemberCount() const;
    Player* GetFirstRealMember() const;
    bool InTeam(const std::string& accid) const;
    // Whether one person plays all members and may switch between them.
    bool isEnableSwitch() const;
    IM::Number fightingCapacity();

    // Returns the player who starts the next attack with the ball. All members take turns.
    Player* GetInitialBallHolder();
    std::vector<Player*> GetSortedPlayersByDistance(const Player* target, bool ascend) const;
    // Returns the other members of the team in random order. Draws from the match's random number generator.
    std::vector<Player*> GetTeamMates(const Player* player) const;
    void SortMember();

    const TeamSide m_side;
    MatchRole m_role = MatchRole::eNone;

private:
    std::vector<Player*> m_members;
    IM::Number m_fightingCapacity;  // sum of the members' values; 0 until first needed
    int initialBallHolderIndex = 0;
};

}  // namespace hc
