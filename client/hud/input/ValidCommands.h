// Lists the commands that a person can give his player now. The order counts: a button shows the first of its commands
// in this list. Listing them changes nothing in the match.
#pragma once

#include <vector>

#include "matchcore/terms/Command.h"

namespace hc {

class Player;

// Appends to `commands`, and may add a command twice. The player must be in a match whose court has been created.
void ListValidCommands(Player& player, std::vector<Command>& commands);
// Whether the player's assist AI is still chasing the ball, so that the next command has to wait.
bool IsDelayAction(const Player* player, Command current, Command next);

}  // namespace hc
