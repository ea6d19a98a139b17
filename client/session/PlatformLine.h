// The player's connection to the platform, from a successful login until he leaves the game. Only this class
// reconnects, counts attempts, asks the player, and gives up; the wait screen only displays its state. README.md has
// the state diagram.
//
// In every frame, Update() checks that the connection exists in the state `connected`, and that the message box is open
// in the states `asking` and `ended`. So the player can always continue, even if other code closes the connection or
// the box.
#pragma once

#include <optional>

#include "base/EnumNames.h"
#include "client/session/DisconnectReason.h"
#include "client/session/Prompts.h"

namespace hc {

class NetworkManager;

enum class LineState { closed, connected, lost, reconnecting, asking, ended };
HC_ENUM_NAMES(LineState, closed, connected, lost, reconnecting, asking, ended)

class PlatformLine {
public:
    explicit PlatformLine(NetworkManager& network) : m_network(network) {}

    LineState state() const { return m_state; }
    // Returns whether the player sees the wait screen or a message box of this class. Other code should show no
    // messages then.
    bool isNoticeShown() const { return m_state >= LineState::reconnecting; }

    // ---- events of the connection
    void OnEntered();                     // the platform has let the player in
    void OnBroken();                      // a connection was lost, or couldn't be established
    void OnRefused(msg::ErrorID reason);  // the platform hasn't let the player in

    // ---- reconnecting and giving up
    // Reconnects now, or as soon as that is possible. Call this if a server doesn't respond.
    void Reconnect();
    // Asks the player whether to reconnect. If he declines, he returns to the login.
    void Ask(std::string question);
    // Gives up the connection, and shows the player why.
    void End(DisconnectReason end);
    // Call this when the player leaves the game.
    void Close();

    // Call this once a frame.
    void Update();

private:
    void Enter(LineState state);
    void BeginReconnecting();
    void ContinueReconnecting();
    bool HasAttemptTimedOut() const;
    void PlanAttempt(bool isAccountInUse = false);
    void Connect();

    NetworkManager& m_network;
    LineState m_state = LineState::closed;

    // ---- while reconnecting; times are in real seconds
    double m_giveUpAt = 0;
    double m_lastConnect = 0;
    std::optional<double> m_nextConnect;  // time of the next attempt; nullopt during an attempt
    bool m_isAccountInUse = false;        // whether the last attempt has failed for this reason

    // ---- since the state was last `connected`
    size_t m_timeouts = 0;      // attempts that have timed out
    int m_invalidSessions = 0;  // those of them in which the gateway had called the session invalid
    bool m_hasAsked = false;
    bool m_hasMoved = false;  // in the state `lost`: whether a change of network was the reason

    // ---- how long the platform keeps the player
    double m_enteredAt = 0;  // time of the last entry, as Clock::Seconds()
    int m_shortVisits = 0;   // consecutive entries after which the connection was soon lost again

    PersistentPopup m_box;  // shown in the states `asking` and `ended`
};

}  // namespace hc
