// Assembles the result of a match for the exit request.
#pragma once

#include "schema/Namespaces.h"
#include "schema/core/Results.h"

namespace hc {

class GameMatch;

struct ResultHelper {
    // Call this only once per match: each call adds the players' skill usage to their records again.
    static core::TeamMatchData AssembleTeamMatchData(GameMatch& match);
};

}  // namespace hc
