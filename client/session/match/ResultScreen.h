// The screen of a match's end, which the hall's scripts fill from the platform's answer.
#pragma once

#include "client/net/IClientSocket.h"
#include "schema/msg/MatchResults.h"

namespace hc {

class GameMatch;

struct MatchAnswer {
    msg::ExitGameResp resp;
    PackPtr pack;            // the same, as it came
    int32_t scoreDelta = 0;  // by how much it has changed the league's score
};

// False when there is none, or its script has failed.
bool ShowResultScreen(const GameMatch& match, const MatchAnswer& answer);

}  // namespace hc
