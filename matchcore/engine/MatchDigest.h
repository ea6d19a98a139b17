// One number for a whole match: folded after every turn from the state of play. Two machines, two compilers, or two
// matches of one process that end on the same digest have computed the same match.
#pragma once

#include <cstdint>

namespace hc {

class GameMatch;

class MatchDigest {
public:
    // After each turn. Takes in the match's state, scores, clocks and generator, and every player's and ball's place.
    void Fold(const GameMatch& match);
    uint64_t value() const { return m_value; }

private:
    void Add(int32_t value);

    uint64_t m_value = 0xcbf29ce484222325;
};

}  // namespace hc
