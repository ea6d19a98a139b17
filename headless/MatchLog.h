// A match as text: a line for each change of a player's state or animation clip, and for each new phase of the match.
// Each line has the turn, and the number of random numbers drawn so far. The same match always gives the same text, so
// a test can compare it directly. If two matches differ, a diff shows the first turn in which they do.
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

    // Adds a line for each change since the last call. Call this after each turn.
    void Note();
    const std::string& text() const { return m_text; }

private:
    void AddLine(const std::string& who, const std::string& what);

    const GameMatch& m_match;
    std::string m_text;
    MatchStateType m_phase = MatchStateType::eNone;
    std::vector<std::string> m_doing;  // what each player does, by his index
};

}  // namespace hc
