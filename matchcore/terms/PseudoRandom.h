// Running sums of how often a player should have succeeded at an action and how often he did. They are kept for
// actions with a rate (block, steal, cut-in); the rate itself is not corrected by them.
#pragma once

#include <utility>
#include <vector>

#include "matchcore/fixmath/Number.h"

namespace hc {

class Player;

class PseudoRandom {
public:
    // Adds `rate` * `value` to the expected sum. Returns false, and adds nothing, if the outcome is certain.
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
