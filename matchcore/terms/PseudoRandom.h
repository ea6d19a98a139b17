// Counts how often a player should have succeeded at an action, by its probability, and how often he did. This is
// recorded for some actions, such as blocks and steals, but doesn't influence their outcome.
#pragma once

#include <utility>
#include <vector>

#include "matchcore/fixmath/Number.h"

namespace hc {

class Player;

class PseudoRandom {
public:
    // Adds `rate` * `value` to the expected sum. Doesn't change `rate`, despite the function's name. If the outcome is
    // certain (`rate` is at most 0, or at least 1), adds nothing and returns false.
    bool AdjustRate(IM::Number& rate, IM::Number value = IM::Number::one);
    void SumValue(IM::Number value = IM::Number::one) { valueSum += value; }
    void Clear() { *this = PseudoRandom(); }

    IM::Number expectSum;
    IM::Number valueSum;
};

class PseudoRandomGroup {
public:
    PseudoRandomGroup() { m_records.reserve(6); }  // a match has no more players

    PseudoRandom& operator[](const Player* player) {
        for (auto& [known, record] : m_records) {
            if (known == player) return record;
        }
        return m_records.emplace_back(player, PseudoRandom()).second;
    }

private:
    std::vector<std::pair<const Player*, PseudoRandom>> m_records;
};

}  // namespace hc
