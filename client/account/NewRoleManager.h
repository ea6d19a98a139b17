// The roles that the account has gained and not yet looked at, which the device remembers, and the count of defeats
// after which the hall offers a hint. It belongs to the account that was logged in when it was made.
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
    bool RemoveRoleData(uint32_t player);  // false when he was not marked
    bool CheckRoleData(uint32_t player) const { return newRoleIds.contains(player); }

    // Counts the current match's result, and says whether the hint is due.
    bool CheckShowStrategyEffect(bool win);
    bool CountResult(core::LeagueType league, bool win);

private:
    void SaveNewRoleData() const;

    const std::string NEW_ROLE_DATA_KEY;
    std::set<uint32_t> newRoleIds;
    uint32_t loseTime = 0;
};

}  // namespace hc
