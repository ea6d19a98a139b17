// The sums over all matches of a run. They are plain numbers, because worker processes send them as bytes.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "base/EnumNames.h"

namespace hc::matchsim {

// The statistics of a run. The names also appear in the report.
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
    drives_facing_away,  // layups and dunks of a player who faces more than 30 degrees away from the basket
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
    uint64_t errors = 0;  // errors in the log
    uint64_t faulty = 0;  // matches with random input in which something went wrong
    uint64_t turns = 0;
    uint64_t allocations = 0;
    double seconds = 0;  // processor time
    std::array<uint64_t, static_cast<size_t>(Stat::Count)> stats{};
};

}  // namespace hc::matchsim
