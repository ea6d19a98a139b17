// The description of one player of a match, from which the factory builds him.
#pragma once

#include <string>

#include "matchcore/terms/MatchTypes.h"
#include "schema/Namespaces.h"
#include "schema/core/MatchData.h"

namespace hc {

struct TeamMember {
    TeamSide team = TeamSide::eNone;
    std::string id;         // the role's id, in decimal
    std::string team_name;  // the account's name
    uint32_t AIID = 0;      // id of the player's AI profile in normal matches (table AI)
    core::RoleInfoCore roleInfo;
    bool isNPC = false;
    core::BadgeBook badgeBook;
    uint32_t vip = 0;
};

}  // namespace hc
