// Table records for computer opponents: robot teams of the qualifying ladder, the skills of robots, and how the
// attributes of computer players change with their level.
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

// A team of robots that replaces opponents in a range of ladder ranks.
struct RobotTeam {
    uint32_t rank_min = 0;
    uint32_t rank_max = 0;
    uint32_t AI_id = 0;
    uint32_t level = 0;
    uint32_t basic = 0;  // added to some of the robots' attributes, such as "speed"
    float hedging = 0;   // factor for other attributes, such as "block"
    std::vector<RobotPlayer> robotTeam;
};

// The skills of some robots, in `attrData.skills`. The table sets no other part of `attrData`. The first four fields
// define which robots have these skills.
struct RobotAttrData {
    uint32_t min_level = 0;
    uint32_t max_level = 0;
    uint32_t winning_streak = 0;
    core::PositionType position{};
    AttrData attrData;
};

// The change of one attribute of a computer player at one level. The table NPCmodify sets only `basic`.
struct PropertyModify {
    uint32_t basic = 0;
    float hedging = 0;
};

}  // namespace hc
