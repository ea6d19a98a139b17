// Remembers on this device which new roles the player hasn't looked at yet. Also counts the player's consecutive
// defeats, so that scripts can offer advice to a beginner after several of them. Belongs to the account that was logged
// in when this object was created.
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

    // Both count a match's result, but only in the leagues LT_REGULAR, LT_QUALIFYING and LT_CLONEFIGHT. They return
    // whether the player needs advice: he has lost several matches in a row, and his level is low.
    // CheckShowStrategyEffect() uses the league type of the current match.
    bool CheckShowStrategyEffect(bool win);
    bool CountResult(core::LeagueType league, bool win);

private:
    void SaveNewRoleData() const;

    const std::string NEW_ROLE_DATA_KEY;
    std::set<uint32_t> newRoleIds;
    uint32_t loseTime = 0;
};

}  // namespace hc
