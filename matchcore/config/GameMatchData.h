// The description of a match, as read from the match files of GameMatchConfig.
#pragma once

#include <optional>
#include <vector>

#include "matchcore/fixmath/Number.h"
#include "matchcore/terms/TeamMember.h"

namespace hc {

struct GameMatchData {
    core::MatchType type{};
    uint32_t sceneId = 0;
    IM::Number matchTime;
    std::vector<TeamMember> npcList;
    std::optional<TeamMember> mainRole;
    std::vector<TeamMember> remoteList;
};

}  // namespace hc
