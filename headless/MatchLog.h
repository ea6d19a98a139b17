// What the players of a match do, as text: a line for every change of a player's state or clip and for every phase of
// the match, each with its turn and the number of draws until then. The same match gives the same text, so a test
// compares it as it is, and where two matches part a diff shows the first turn in which they did.
//
//     turn  who    does what                draws
//      340  match  ePlaying                    27
//      352  0      eRun run_PG                 27
//      360  0      eRun+ePass passOnRun        30
#pragma once

#include <string>
#include <vector>

#include "matchcore/terms/MatchStateType.h"

namespace hc {

class GameMatch;

class MatchLog {
public:
    explicit MatchLog(const GameMatch& match) : m_match(match) {}

    // After each turn.
    void Note();
    const std::string& text() const { return m_text; }

private:
    void AddLine(const std::string& who, const std::string& what);

    const GameMatch& m_match;
    std::string m_text;
    MatchStateType m_phase = MatchStateType::eNone;
    std::vector<std::string> m_doing;  // by player
};

}  // namespace hc
