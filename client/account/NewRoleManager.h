// Remembers on this device which new roles the player hasn't looked at yet. Also counts the player's consecutive
// defeats, because after several of them the hall offers advice to beginners. Belongs to the account that was logged in
// when this object was created.
#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "base/Singleton.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class NewRoleManager : public Singleton<NewRoleManager> {
public:
    NewRoleManager();

    void AddNewRoleData(uint32_t player);
    bool RemoveRoleData(uint32_t player);  // false if the role wasn't marked as new
    bool CheckRoleData(uint32_t player) const { return newRoleIds.contains(player); }

    // Both count a match's result. They return whether the hall should now offer advice, because a player with a low
    // level has lost several matches in a row. CheckShowStrategyEffect() uses the league type of the current match.
    bool CheckShowStrategyEffect(bool win);
    bool CountResult(core::LeagueType league, bool win);

private:
    void SaveNewRoleData() const;

    const std::string NEW_ROLE_DATA_KEY;
    std::set<uint32_t> newRoleIds;
    uint32_t loseTime = 0;
};

}  // namespace hc
