// Lists the commands that a person can give his player now. The order counts: a button shows the first of its commands
// in this list. Listing them changes nothing in the match.
#pragma once

#include <vector>

#include "matchcore/terms/Command.h"

namespace hc {

class Player;

// Appends the valid commands to `commands`. The same command may be added twice. The player must be in a match whose
// court has been created.
void ListValidCommands(Player& player, std::vector<Command>& commands);
// Returns whether `next` has to wait. A pass has to wait while the player's assist AI still chases the ball.
bool IsDelayAction(const Player* player, Command current, Command next);

}  // namespace hc
