// Takes a player out of the game. He is in the game from the moment when the platform lets him in until the next login
// screen. Whatever the reason for leaving, this class ends his match, removes his screens, pending requests and
// invitations, and clears his account.
#pragma once

#include "base/Routine.h"
#include "client/session/DisconnectReason.h"

namespace hc {

class NetworkManager;

class LogoutSequence {
public:
    explicit LogoutSequence(NetworkManager& network) : m_network(network) {}
    ~LogoutSequence() { m_leaving.Stop(); }

    // Takes the player out of the game, and back to the login screen. Can be called at any time, even while a scene, a
    // match or the tables load. On the login screen, only clears the session and, for ToChoiceOfAccount, the login.
    void Begin(LogoutTarget target);

private:
    Routine Leave();

    NetworkManager& m_network;
    LogoutTarget m_target = LogoutTarget::ToLogin;
    RoutineHandle m_leaving;
};

namespace CommonFunction {

// Notifies the scripts that the player is in the game.
void EnterGame();
// Clears the player's session, requests and account, so that nothing is left for the next player.
void Logout();

}  // namespace CommonFunction

}  // namespace hc
