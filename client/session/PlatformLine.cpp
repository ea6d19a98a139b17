#include "client/session/PlatformLine.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "base/Clock.h"
#include "base/Debug.h"
#include "base/Format.h"
#include "client/common/CosmeticRandom.h"
#include "client/common/Texts.h"
#include "client/net/NetworkConn.h"
#include "client/net/SocketTCP.h"
#include "client/session/NetLoading.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "schema/ids/ErrorID.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

using enum LineState;
using CommonFunction::GetConstString;

constexpr double kSecondsToReconnect = 15;
// After a change of network, the client tries for this much longer. It has noticed the change at once, but the new
// network may not work yet, and the platform may still count the old connection.
constexpr double kMoreSecondsAfterMove = 11;
// Time between the beginnings of two attempts. It is random, because many clients may lose the platform at the same
// moment, and shouldn't all return at the same moment, too.
constexpr float kShortestPause = 2;
constexpr float kLongestPause = 4;
// A visit to the platform lasts from an entry until the connection is lost, including time in the background. After
// `kMostShortVisits` short ones in a row, the client asks the player before it enters again. Otherwise it could keep a
// troubled platform busy for ever. On a train, the connection may also be lost again and again, but rarely so soon, and
// then the player isn't asked.
constexpr double kSecondsOfAShortVisit = 10;
constexpr int kMostShortVisits = 5;
// Seconds within which a gateway must accept a connection and respond: in the first attempt, the second, and so on.
// Later attempts wait longer, because a gateway may be slow while all players reconnect at once. The second value
// equals the time-out of a login, so a gateway that is fast enough for a login is fast enough here.
constexpr std::array kGatewayTimeouts = {3.0, 5.0, 5.5, 7.5};
// If a gateway calls the session invalid, but doesn't hang up, the platform may still let the player in. After so many
// attempts in vain, the session counts as expired.
constexpr int kMostInvalidSessions = 2;
constexpr msg::ErrorID kAccountInUse = msg::ErrorID::ACCOUNT_ALREADY_LOGIN;
constexpr msg::ErrorID kInvalidSession = msg::ErrorID::INVALID_SESSION;
constexpr double kRounding = 0.001;  // seconds; more than the rounding error of a countdown

double Now() {
    return World::Instance().time().realNow;
}

}  // namespace

void PlatformLine::Enter(LineState state) {
    Debug::LogFormat("The platform's line: {0} to {1}", m_state, state);
    if (m_state == reconnecting) {
        if (NetLoading* const waitScreen = NetLoading::Current()) waitScreen->Hide();
    }
    m_box.Close();
    m_state = state;
}

void PlatformLine::Update() {
    switch (m_state) {
        case closed:
            return;
        case connected:
            if (!m_network.m_platConn()) Reconnect();
            return;
        case lost:
            if (m_network.CanReconn()) BeginReconnecting();
            return;
        case reconnecting:
            return ContinueReconnecting();
        case asking:
        case ended:
            return m_box.Keep();
    }
}

// ---- events of the connection

void PlatformLine::OnEntered() {
    m_timeouts = 0;
    m_invalidSessions = 0;
    m_hasAsked = false;
    m_enteredAt = Clock::Seconds();
    Enter(connected);
}

void PlatformLine::OnBroken() {
    if (m_state == reconnecting) PlanAttempt();
    Reconnect();
}

void PlatformLine::OnRefused(msg::ErrorID reason) {
    if (m_state != reconnecting || reason != kAccountInUse) return End(DisconnectReason::Of(reason));
    // After a change of network, the platform may count the old connection for a while. So the client tries again.
    m_network.ClosePlatConn();
    PlanAttempt(true);
}

void PlatformLine::Reconnect() {
    if (m_state != connected) return;
    m_hasMoved = m_network.m_platConn() && m_network.m_platConn()->IsStranded();
    const bool isShortVisit = !m_hasMoved && Clock::Seconds() - m_enteredAt < kSecondsOfAShortVisit;
    m_shortVisits = isShortVisit ? m_shortVisits + 1 : 0;
    Enter(lost);
}

// ---- reconnecting

void PlatformLine::BeginReconnecting() {
    if (m_shortVisits >= kMostShortVisits) {
        m_shortVisits = 0;
        // The platform may hang up because of a request that is sent again after each entry.
        SocketTCP::ClearSendPacks();
        return Ask(GetConstString("NETWORK_UNSTABLE_RETRY_LATER"));
    }
    Enter(reconnecting);
    CommonFunction::StopWaitUI();
    m_network.Exit();
    m_giveUpAt = Now() + kSecondsToReconnect + (std::exchange(m_hasMoved, false) ? kMoreSecondsAfterMove : 0);
    PlanAttempt();
    ContinueReconnecting();
}

void PlatformLine::ContinueReconnecting() {
    if (PlatNetwork::Instance().VerifyCDKeyIsNull()) return End(DisconnectReason::Of("OUT_OF_SESSION"));
    if (!m_nextConnect && HasAttemptTimedOut()) {
        ++m_timeouts;
        const NetworkConn* const conn = m_network.m_platConn();
        const bool isInvalid = conn && conn->handshakeResult == static_cast<uint32_t>(kInvalidSession);
        if (isInvalid && ++m_invalidSessions == kMostInvalidSessions) return End(DisconnectReason::Of(kInvalidSession));
        PlanAttempt();
        m_nextConnect = Now();  // without a pause, because this attempt has taken longer
    }
    // The countdown only decides whether another attempt begins. The current one continues until its own time-out.
    const double left = m_giveUpAt - Now();
    if (left < 0 && m_nextConnect) {
        const bool hasAsked = std::exchange(m_hasAsked, true);
        DisconnectReason reason =
            m_isAccountInUse ? DisconnectReason::Of(kAccountInUse)
                             : DisconnectReason::Of(hasAsked ? "KICK_OFFLINE" : "NETWORK_UNSTABLE_RETRY_LATER");
        return hasAsked ? End(std::move(reason)) : Ask(std::move(reason.words));
    }
    if (m_nextConnect && Now() >= *m_nextConnect) Connect();
    if (NetLoading* const waitScreen = NetLoading::Current()) {
        const int seconds = static_cast<int>(std::ceil(left - kRounding));  // a rounding error mustn't add a second
        const std::string count = seconds > 0 ? std::to_string(seconds) : "...";
        waitScreen->Show(Format(GetConstString("RECONNECTING_COUNTDOWN"), count));
    }
}

// The gateway may accept the connection and then stay silent, and so may the platform behind it.
bool PlatformLine::HasAttemptTimedOut() const {
    const double timeout = kGatewayTimeouts[std::min(m_timeouts, kGatewayTimeouts.size() - 1)];
    if (!m_network.connPlat) return Now() - m_lastConnect >= timeout;
    const PlatNetwork& platform = PlatNetwork::Instance();
    if (platform.secondsWaited() < timeout) return false;  // the time-out in the table may be very short
    // If the gateway has refused the handshake, the platform behind it rarely answers.
    const bool isRefused = m_network.m_platConn() && m_network.m_platConn()->handshakeResult != 0;
    return isRefused || platform.IsEnterPlatTimeout();
}

void PlatformLine::PlanAttempt(bool isAccountInUse) {
    m_nextConnect = m_lastConnect + CosmeticRandom::Instance().Range(kShortestPause, kLongestPause);
    m_isAccountInUse = isAccountInUse;
}

// Reconnects to the platform. First closes all connections, also the one to the match's game server. If the match is
// still running, the platform announces it again after the reconnection.
void PlatformLine::Connect() {
    m_nextConnect.reset();
    m_lastConnect = Now();
    m_network.Exit();
    const PlatNetwork& platform = PlatNetwork::Instance();
    m_network.ConnectToPS(platform.reconnectPlatId, platform.reconnectPort);
}

// ---- message boxes

void PlatformLine::Ask(std::string question) {
    Enter(asking);
    m_network.Exit();
    CommonFunction::StopWaitUI();
    m_box.Open({.words = std::move(question),
                .onOK = [this] { Enter(lost); },
                .onCancel = [this] { m_network.ReturnToLogin(); },
                .okLabel = GetConstString("BUTTON_RECONN")});
}

void PlatformLine::End(DisconnectReason end) {
    Enter(ended);
    m_network.Exit();
    CommonFunction::StopWaitUI();
    m_box.Open({.words = std::move(end.words),
                .onOK = [this, target = end.target] { m_network.Leave(target); },
                .name = end.target == LogoutTarget::ToChoiceOfAccount ? "accreditPrompt" : ""});
}

void PlatformLine::Close() {
    if (m_state != closed) Enter(closed);
}

}  // namespace hc
