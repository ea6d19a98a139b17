// The player's connection to the platform, from a successful login until he leaves the game. Only this class
// reconnects, counts attempts, asks the player, and gives up; the wait screen only displays its state. README.md has
// the state diagram.
//
// Each state checks in every frame for what it needs: a connection for a whole line, a message box for an ended one. So
// the player can always continue, whoever closes either of them.
#pragma once

#include "base/EnumNames.h"
#include "client/session/DisconnectReason.h"
#include "client/session/Prompts.h"

namespace hc {

class NetworkManager;

enum class LineState { closed, whole, lost, mending, asking, ended };
HC_ENUM_NAMES(LineState, closed, whole, lost, mending, asking, ended)

class PlatformLine {
public:
    explicit PlatformLine(NetworkManager& network) : m_network(network) {}

    LineState state() const { return m_state; }
    // The player is told of it: nobody else should talk to him meanwhile.
    bool isTold() const { return m_state >= LineState::mending; }

    // ---- what has happened
    void OnEntered();  // the platform has granted an entry
    void OnBroken();   // a connection has broken, or didn't come about

    // ---- what is to happen
    // Now, or as soon as may be. For whoever finds that the other side is silent.
    void Mend();
    // Whether to try again. The other answer leads to the login.
    void Ask(std::string question);
    void End(DisconnectReason end);
    // The player is on his way out.
    void Close();

    // Once a frame.
    void Update();

private:
    void Enter(LineState state);
    void BeginMending();
    void FollowMending();
    void Connect();

    NetworkManager& m_network;
    LineState m_state = LineState::closed;

    // ---- while it is mended, in real seconds
    double m_giveUpAt = 0;
    double m_lastConnect = 0;
    bool m_isConnectDue = false;

    // ---- since the line was last whole
    size_t m_silences = 0;  // attempts that nobody answered
    bool m_hasAsked = false;

    PersistentPopup m_box;  // while it asks, or has ended
};

}  // namespace hc
