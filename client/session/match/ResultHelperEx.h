// Creates the exit request for a finished match: the result of both teams, and additional values for career matches and
// drills.
#pragma once

#include <cstdint>
#include <string>

#include "schema/Namespaces.h"
#include "schema/msg/MatchResults.h"

namespace hc {

class GameMatch;

// The result of a drill. GameMatch_Practise implements this interface, because this module can't depend on that class.
class IPractiseResult {
public:
    virtual ~IPractiseResult() = default;
    virtual uint32_t num_complete() const = 0;  // how many times the drill's goal was reached
};

namespace ResultHelperEx {

// Returns the exit request with the match's result. Call this only once per match, because each call adds the players'
// skills to their records again.
msg::ExitGameReq AssembleExitGameReq(const std::string& accountID, const std::string& sessionID, GameMatch& match);
// These return the additional values for a career match and for a drill. AssembleExitGameReq() includes them.
msg::EndCareerReq AssembleCareerReq(const GameMatch& match);
msg::EndPractice AssembleSpecialTainReq(const GameMatch& match);

}  // namespace ResultHelperEx

}  // namespace hc
