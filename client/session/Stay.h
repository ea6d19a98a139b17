// A player's stay in the game lasts from the entry that the platform grants to the next login screen. However he comes
// to leave, it ends here: with his match, with all that was shown to him or waited for him, and with his account.
#pragma once

#include "base/Routine.h"
#include "client/session/LineEnd.h"

namespace hc {

class NetworkManager;

class Stay {
public:
    explicit Stay(NetworkManager& network) : m_network(network) {}
    ~Stay() { m_leaving.Stop(); }

    // From everywhere and at any moment, also while a scene, a match or the tables load. On the login screen there is
    // only a session to give up.
    void End(WayOut way);

private:
    Routine Leave();

    NetworkManager& m_network;
    WayOut m_way = WayOut::ToLogin;
    RoutineHandle m_leaving;
};

namespace CommonFunction {

// The scripts are told that the player is in the game.
void EnterGame();
// Nothing of this player is left for the next: neither his session, nor his requests, nor his account.
void Logout();

}  // namespace CommonFunction

}  // namespace hc
