// What is counted over all matches of a run, as plain numbers: worker processes send theirs as bytes.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "base/EnumNames.h"

namespace hc::matchsim {

// Named as the report names them.
enum class Stat {
    near_shots,
    near_made,
    middle_shots,
    middle_made,
    far_shots,
    far_made,
    layups,
    layups_made,
    dunks,
    dunks_made,
    passes,
    cuts,
    steals,
    blocks,
    rebounds,
    assists,
    floor_balls,
    falls,
    shot_clock_violations,
    drives_facing_away,  // layups and dunks that leave the hand more than 30 degrees off the basket
    standstills,         // a computer player on one spot for 17 seconds
    Count,
};
HC_ENUM_NAMES(Stat, near_shots, near_made, middle_shots, middle_made, far_shots, far_made, layups, layups_made, dunks,
              dunks_made, passes, cuts, steals, blocks, rebounds, assists, floor_balls, falls, shot_clock_violations,
              drives_facing_away, standstills)

struct Totals {
    void Count(Stat stat, uint64_t times = 1) { stats[static_cast<size_t>(stat)] += times; }
    void Add(const Totals& other);
    std::string ToJson() const;

    uint64_t matches = 0;
    uint64_t homeWins = 0;
    uint64_t awayWins = 0;
    uint64_t errors = 0;  // in the log
    uint64_t faulty = 0;  // of the matches that random hands played
    uint64_t turns = 0;
    uint64_t allocations = 0;
    double seconds = 0;  // of one core
    std::array<uint64_t, static_cast<size_t>(Stat::Count)> stats{};
};

}  // namespace hc::matchsim
