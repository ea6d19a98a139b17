// A player's stay in the game lasts from the entry that the platform grants to the next login screen. However he comes
// to leave, it ends here: with his match, with all that was shown to him or waited for him, and with his account.
#pragma once

#include "base/Routine.h"
#include "client/session/DisconnectReason.h"

namespace hc {

class NetworkManager;

class LogoutSequence {
public:
    explicit LogoutSequence(NetworkManager& network) : m_network(network) {}
    ~LogoutSequence() { m_leaving.Stop(); }

    // From everywhere and at any moment, also while a scene, a match or the tables load. On the login screen there is
    // only a session to give up.
    void Begin(LogoutTarget way);

private:
    Routine Leave();

    NetworkManager& m_network;
    LogoutTarget m_way = LogoutTarget::ToLogin;
    RoutineHandle m_leaving;
};

namespace CommonFunction {

// The scripts are told that the player is in the game.
void EnterGame();
// Nothing of this player is left for the next: neither his session, nor his requests, nor his account.
void Logout();

}  // namespace CommonFunction

}  // namespace hc
