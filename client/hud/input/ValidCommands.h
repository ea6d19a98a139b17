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
// Returns whether `next` has to wait until the person releases the button. One button is used both to chase the ball
// and to pass, so a player who gets the ball must not pass it immediately.
bool IsDelayAction(const Player* player, Command current, Command next);
// Returns whether the player has the ball, but must take it behind the three-point line before he may shoot.
bool MustTakeBallOut(const Player& player);

}  // namespace hc
