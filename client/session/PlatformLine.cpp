#include "client/session/PlatformLine.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "base/Debug.h"
#include "base/Format.h"
#include "client/common/Texts.h"
#include "client/session/NetLoading.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

using enum LineState;
using CommonFunction::GetConstString;

constexpr double kSecondsToMend = 15;
constexpr double kSecondsBetweenConnects = 2;
// To open and to answer, one attempt after the other: it may be slow just because everybody comes back at once. The
// second lasts as long as the login's, so whoever could log in gets back in.
constexpr std::array kSecondsForTheGateway = {3.0, 5.0, 5.5, 7.5};
constexpr double kRounding = 0.001;

double Now() {
    return World::Instance().time().realNow;
}

}  // namespace

void PlatformLine::Enter(LineState state) {
    Debug::LogFormat("The platform's line: {0} to {1}", m_state, state);
    if (m_state == mending) {
        if (NetLoading* const waitScreen = NetLoading::Current()) waitScreen->Hide();
    }
    m_box.Close();
    m_state = state;
}

void PlatformLine::Update() {
    switch (m_state) {
        case closed:
            return;
        case whole:
            if (!m_network.m_platConn()) Enter(lost);
            return;
        case lost:
            if (m_network.CanReconn()) BeginMending();
            return;
        case mending:
            return FollowMending();
        case asking:
        case ended:
            return m_box.Keep();
    }
}

// ---- what has happened

void PlatformLine::OnEntered() {
    m_silences = 0;
    m_hasAsked = false;
    Enter(whole);
}

void PlatformLine::OnBroken() {
    if (m_state == mending) m_isConnectDue = true;
    Mend();
}

void PlatformLine::Mend() {
    if (m_state == whole) Enter(lost);
}

// ---- mending

void PlatformLine::BeginMending() {
    if (PlatNetwork::Instance().VerifyCDKeyIsNull()) return End(DisconnectReason::Of("OUT_OF_SESSION"));
    Enter(mending);
    CommonFunction::StopWaitUI();
    m_giveUpAt = Now() + kSecondsToMend;
    Connect();
    FollowMending();
}

void PlatformLine::FollowMending() {
    const double left = m_giveUpAt - Now();
    if (left < 0) {
        return std::exchange(m_hasAsked, true) ? End(DisconnectReason::Of("KICK_OFFLINE"))
                                               : Ask(GetConstString("NETWORK_UNSTABLE_RETRY_LATER"));
    }
    // The gateway may accept and say nothing, and so may the platform behind it.
    const double patience = kSecondsForTheGateway[std::min(m_silences, kSecondsForTheGateway.size() - 1)];
    const bool isSilent =
        m_network.connPlat ? PlatNetwork::Instance().IsEnterPlatTimeout() : Now() - m_lastConnect >= patience;
    if (isSilent) ++m_silences;
    m_isConnectDue |= isSilent;
    if (m_isConnectDue && Now() - m_lastConnect >= kSecondsBetweenConnects) Connect();
    if (NetLoading* const waitScreen = NetLoading::Current()) {
        const int seconds = static_cast<int>(std::ceil(left - kRounding));  // or it might begin with one second more
        waitScreen->Show(Format(GetConstString("RECONNECTING_COUNTDOWN"), seconds));
    }
}

// A relay's line goes, too: with the entry the platform announces a running match anew.
void PlatformLine::Connect() {
    m_isConnectDue = false;
    m_lastConnect = Now();
    m_network.Exit();
    const PlatNetwork& platform = PlatNetwork::Instance();
    m_network.ConnectToPS(platform.reconnectPlatId, platform.reconnectPort);
}

// ---- the player's word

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
                .onOK = [this, way = end.way] { m_network.Leave(way); },
                .name = end.way == LogoutTarget::ToChoiceOfAccount ? "accreditPrompt" : ""});
}

void PlatformLine::Close() {
    if (m_state != closed) Enter(closed);
}

}  // namespace hc
