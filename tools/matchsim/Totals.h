// What is counted over all matches of a run, as plain numbers: worker processes send theirs as bytes.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace hc {
class GameMatch;
class PlayByPlay;
}  // namespace hc

namespace hc::matchsim {

struct Totals {
    static constexpr std::array<std::string_view, 17> NAMES = {
        "near_shots",  "near_made",   "middle_shots",         "middle_made", "far_shots", "far_made", "layups",
        "layups_made", "dunks",       "dunks_made",           "passes",      "steals",    "blocks",   "rebounds",
        "assists",     "floor_balls", "shot_clock_violations"};

    void Add(const GameMatch& match, const PlayByPlay& heard);
    void Add(const Totals& other);

    uint64_t matches = 0;
    uint64_t faulty = 0;  // of those that random hands played
    uint64_t turns = 0;
    uint64_t allocations = 0;
    double seconds = 0;  // of one core
    std::array<uint64_t, NAMES.size()> stats{};

    std::string ToJson() const;
};

}  // namespace hc::matchsim
