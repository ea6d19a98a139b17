// Turns a finished match into the request with which the client leaves it: the result of both teams, and what career and
// drills want to know besides.
#pragma once

#include <cstdint>
#include <string>

#include "schema/Namespaces.h"
#include "schema/msg/MatchResults.h"

namespace hc {

class GameMatch;

// What a drill's match tells of itself. The drills stand on a higher floor.
class IPractiseResult {
public:
    virtual ~IPractiseResult() = default;
    virtual uint32_t num_complete() const = 0;  // goals that were reached
};

namespace ResultHelperEx {

// Once for a match: the engine adds up the players' skills with each call.
msg::ExitGameReq AssembleExitGameReq(const std::string& accountID, const std::string& sessionID, GameMatch& match);
msg::EndCareerReq AssembleCareerReq(const GameMatch& match);
msg::EndPractice AssembleSpecialTainReq(const GameMatch& match);

}  // namespace ResultHelperEx

}  // namespace hc
