// Gives players goal shows. A match loads the clips of a show only if one of its players owns it.
#pragma once

#include "schema/msg/MatchData.h"

namespace hc {

// Gives every role the show for the scorer alone, and the one for his team. Assign this function to
// OfflineMatch::change.
inline void GiveGoalShows(zarn::proto::msg::MatchDetailData& data) {
    for (auto& player : data.role_players) {
        for (auto& role : player.roles)
            role.goal_show_slot_info = {{.id = 1, .goal_show_id = 4701}, {.id = 2, .goal_show_id = 4702}};
    }
}

}  // namespace hc
