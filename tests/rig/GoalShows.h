// Gives players goal shows, the celebrations after a basket. A match loads a goal show's animation clips only if one of
// its players owns the show.
#pragma once

#include "schema/msg/MatchData.h"

namespace hc {

// Gives every role two goal shows: one for the scorer alone, and one for his whole team. Assign this function to
// OfflineMatch::change.
inline void GiveGoalShows(zarn::proto::msg::MatchDetailData& data) {
    for (auto& player : data.role_players) {
        for (auto& role : player.roles)
            role.goal_show_slot_info = {{.id = 1, .goal_show_id = 4701}, {.id = 2, .goal_show_id = 4702}};
    }
}

}  // namespace hc
