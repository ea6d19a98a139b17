// Assembles the result of a match for the exit request.
#pragma once

#include "schema/Namespaces.h"
#include "schema/core/Results.h"

namespace hc {

class GameMatch;

struct ResultHelper {
    // Call it once: each call adds the players' skills to their records again.
    static core::TeamMatchData AssembleTeamMatchData(GameMatch& match);
};

}  // namespace hc
