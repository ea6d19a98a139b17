/*
 * Adds up the totals of several matches or workers and writes them as one JSON object, with
 * averages per match, turn and second.
 */
#include "tools/matchsim/Totals.h"

#include "base/Format.h"

namespace hc::matchsim {

// A new field of Totals needs a line here, or the workers' share of it is lost.
void Totals::Add(const Totals& other) {
    matches += other.matches;
    homeWins += other.homeWins;
    awayWins += other.awayWins;
    errors += other.errors;
    faulty += other.faulty;
    turns += other.turns;
    allocations += other.allocations;
    seconds += other.seconds;
    for (size_t i = 0; i < stats.size(); ++i) stats[i] += other.stats[i];
}

// The averages need at least one match and one turn.
std::string Totals::ToJson() const {
    std::string text = Format(R"({{"matches":{0},"home_wins":{1},"away_wins":{2},"errors":{3},"standstills":{4},)",
                              matches, homeWins, awayWins, errors, stats[static_cast<size_t>(Stat::standstills)]);
    text += Format(R"("turns":{0},"seconds":{1:f3},"turns_per_second":{2:f0},"allocations_per_turn":{3:f3},)", turns,
                   seconds, static_cast<double>(turns) / seconds,
                   static_cast<double>(allocations) / static_cast<double>(turns));
    text += R"("stats":{)";
    // Stops before standstills, which is already reported above as a sum. It therefore has to stay
    // the last name before Count.
    for (size_t i = 0; i < static_cast<size_t>(Stat::standstills); ++i) {
        text += Format(R"({0}"{1}":{2:f2})", i == 0 ? "" : ",", static_cast<Stat>(i),
                       static_cast<double>(stats[i]) / static_cast<double>(matches));
    }
    return text + "}}";
}

}  // namespace hc::matchsim
