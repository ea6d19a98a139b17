// What happens to the account and the scripts as the player comes into the game, and as he leaves it.
#pragma once

namespace hc::CommonFunction {

void EnterGame();
// Nothing of this player is left for the next: neither his session, nor his requests, nor his account.
void Logout();

}  // namespace hc::CommonFunction
