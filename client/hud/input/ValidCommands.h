// What a person's player may be told now. The order counts: a button shows the first of its commands in this list.
// Asking changes nothing in the match.
#pragma once

#include <vector>

#include "matchcore/terms/Command.h"

namespace hc {

class Player;

// Adds to `commands`; one may come twice. The player must be in a match that has its court.
void ListValidCommands(Player& player, std::vector<Command>& commands);
// Whether his assist is still after the ball, so that the next command has to wait for it.
bool IsDelayAction(const Player* player, Command current, Command next);

}  // namespace hc
