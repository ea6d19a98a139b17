// A match in the hands of people who know nothing of basketball: random players in any kind of match, random sticks,
// every button at any time, and turns of any usual length. Whatever they do, the match must go on to its end and stay
// there, who has the ball must attack, points must be somebody's, and the same hands must lead to the same end. This
// plays one, and tells what went wrong.
#pragma once

#include <string>
#include <vector>

#include "headless/HeadlessMatch.h"

namespace hc {

class MatchFuzzer {
public:
    // Who plays, and what they do, follows from the seed.
    explicit MatchFuzzer(uint32_t seed);

    // To the end, and a second time with the recorded inputs.
    void Play();

    const MatchSetup& setup() const { return m_setup; }
    int turns() const { return static_cast<int>(m_inputs.size()); }
    uint64_t digest() const { return m_digest; }
    // Empty for a sound match.
    const std::vector<std::string>& faults() const { return m_faults; }

private:
    void PlayOnce();
    void LookAtEnd(HeadlessMatch& game);
    void Replay();

    MatchSetup m_setup;
    std::vector<std::vector<TurnInput>> m_inputs;  // by turn and account
    std::vector<std::string> m_faults;
    uint64_t m_digest = 0;
};

}  // namespace hc
