// The first screen after a match, with its score and statistics. The hall's scripts fill it from the platform's answer.
// The next screen shows the awards.
#pragma once

#include "client/net/IClientSocket.h"
#include "schema/msg/MatchResults.h"

namespace hc {

class GameMatch;

struct MatchAnswer {
    msg::ExitGameResp resp;
    PackPtr pack;            // the packet that contained `resp`
    int32_t scoreDelta = 0;  // change in the ladder or challenge score
};

// `hasWon` is the verdict that the match itself has shown. Returns false if the screen can't be created, or has no
// working script.
bool ShowResultScreen(GameMatch& match, const MatchAnswer& answer, bool hasWon);

}  // namespace hc
