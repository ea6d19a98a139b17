// A hash of a whole match, updated after every turn from the state of play. If two machines, two compilers or two
// matches in one process end on the same digest, they have computed the same match.
#pragma once

#include <cstdint>

namespace hc {

class GameMatch;

class MatchDigest {
public:
    // Call this after each turn. Adds to the hash: the match's state, scores, clocks and random number generator; each
    // player's position, rotation and state; and each ball's position, velocity and state.
    void Fold(const GameMatch& match);
    uint64_t value() const { return m_value; }

private:
    void Add(int32_t value);

    uint64_t m_value = 0xcbf29ce484222325;
};

}  // namespace hc
