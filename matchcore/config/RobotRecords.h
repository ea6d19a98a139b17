// Settings of computer-controlled opponents, as their tables fill them in: robot teams of the qualifying ladder,
// attribute sets by level band, and modifiers by level.
#pragma once

#include <cstdint>
#include <vector>

#include "matchcore/config/AttrData.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

struct RobotPlayer {
    uint32_t star = 0;
};

// Stands in for opponents of a band of ladder ranks.
struct RobotTeam {
    uint32_t rank_min = 0;
    uint32_t rank_max = 0;
    uint32_t AI_id = 0;
    uint32_t level = 0;
    uint32_t basic = 0;  // added to one group of the robots' attributes
    float hedging = 0;   // factor of another group
    std::vector<RobotPlayer> robotTeam;
};

// The first four fields together say which robots the set is for.
struct RobotAttrData {
    uint32_t min_level = 0;
    uint32_t max_level = 0;
    uint32_t winning_streak = 0;
    core::PositionType position{};
    AttrData attrData;
};

// How one attribute of a computer-controlled player changes with its level.
struct PropertyModify {
    uint32_t basic = 0;
    float hedging = 0;
};

}  // namespace hc
