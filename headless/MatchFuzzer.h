// A fuzz test of the match engine. It plays one match with random players, random inputs and a random turn length, in
// any game mode, and reports what went wrong. The match must end and stay over, the team with the ball must be the
// attacking one, and all points must belong to players. The same inputs must give the same result again.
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
