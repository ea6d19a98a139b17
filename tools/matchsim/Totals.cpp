#include "tools/matchsim/Totals.h"

#include "base/Format.h"
#include "headless/PlayByPlay.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/players/Player.h"

namespace hc::matchsim {

void Totals::Add(const GameMatch& match, const PlayByPlay& heard) {
    for (const Player* player : *match.playerMgr) {
        const core::MatchRoleData& d = player->mStatistics->data;
        const std::array<uint64_t, NAMES.size()> counts = {
            d.near_shoot,
            d.near_score,
            d.mid_shoot,
            d.mid_score,
            d.far_shoot,
            d.far_score,
            d.layup_near_shoot + d.layup_mid_shoot,
            d.layup_near_score + d.layup_mid_score,
            d.dunk_near_shoot + d.dunk_mid_shoot,
            d.dunk_near_score + d.dunk_mid_score,
            0,
            d.success_steal_times,
            d.success_block_times,
            d.success_rebound_times,
            d.secondary_attack,
            d.floor_ball,
            0,
        };
        for (size_t i = 0; i < counts.size(); ++i) stats[i] += counts[i];
    }
    stats[10] += static_cast<uint64_t>(heard.passes);
    stats[16] += static_cast<uint64_t>(heard.shotClockViolations);
    ++matches;
}

void Totals::Add(const Totals& other) {
    matches += other.matches;
    faulty += other.faulty;
    turns += other.turns;
    allocations += other.allocations;
    seconds += other.seconds;
    for (size_t i = 0; i < stats.size(); ++i) stats[i] += other.stats[i];
}

std::string Totals::ToJson() const {
    std::string text = Format(
        R"({{"matches":{0},"turns":{1},"seconds":{2:f3},"turns_per_second":{3:f0},"allocations_per_turn":{4:f3},)",
        matches, turns, seconds, static_cast<double>(turns) / seconds,
        static_cast<double>(allocations) / static_cast<double>(turns));
    text += R"("stats":{)";
    for (size_t i = 0; i < NAMES.size(); ++i) {
        text += Format(R"({0}"{1}":{2:f2})", i == 0 ? "" : ",", NAMES[i],
                       static_cast<double>(stats[i]) / static_cast<double>(matches));
    }
    return text + "}}";
}

}  // namespace hc::matchsim
