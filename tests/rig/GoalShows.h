// A match loads the clips of a goal show only if one of its players owns that show.
#pragma once

#include "schema/msg/MatchData.h"

namespace hc {

// For OfflineMatch::change: every role gets the show for the scorer alone, and the one for his team.
inline void GiveGoalShows(zarn::proto::msg::MatchDetailData& data) {
    for (auto& player : data.role_players) {
        for (auto& role : player.roles)
            role.goal_show_slot_info = {{.id = 1, .goal_show_id = 4701}, {.id = 2, .goal_show_id = 4702}};
    }
}

}  // namespace hc
