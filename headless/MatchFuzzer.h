// A fuzz test of the match engine: random players in any kind of match, random sticks and buttons, and turns of any
// usual length. Whatever the inputs are, the match must run to its end and stay there, the team with the ball must be
// the one that attacks, all points must belong to players, and the same inputs must give the same end. Plays one match,
// and reports what went wrong.
#pragma once

#include <string>
#include <vector>

#include "headless/HeadlessMatch.h"

namespace hc {

class MatchFuzzer {
public:
    // The seed determines the players and their inputs.
    explicit MatchFuzzer(uint32_t seed);

    // Plays the match to its end, then a second time with the recorded inputs.
    void Play();

    const MatchSetup& setup() const { return m_setup; }
    int turns() const { return static_cast<int>(m_inputs.size()); }
    uint64_t digest() const { return m_digest; }
    // What went wrong; empty if nothing did.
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
