#include "client/session/PlatformLine.h"

#include <cmath>
#include <utility>

#include "base/Debug.h"
#include "base/Format.h"
#include "client/common/Texts.h"
#include "client/session/NetLoading.h"
#include "client/session/NetworkManager.h"
#include "client/session/Prompts.h"
#include "client/session/login/PlatNetwork.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"

namespace hc {

namespace {

using enum LineState;
using CommonFunction::GetConstString;

constexpr double kSecondsToMend = 15;
constexpr double kSecondsBetweenConnects = 2;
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
    if (m_box) m_box->Destroy();
    m_box = nullptr;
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
            return KeepBox();
    }
}

// ---- what has happened

void PlatformLine::OnEntered() {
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
    if (PlatNetwork::Instance().VerifyCDKeyIsNull()) return End(LineEnd::Of("OUT_OF_SESSION"));
    Enter(mending);
    CommonFunction::StopWaitUI();
    m_giveUpAt = Now() + kSecondsToMend;
    Connect();
    FollowMending();
}

void PlatformLine::FollowMending() {
    const double left = m_giveUpAt - Now();
    if (left < 0) {
        return std::exchange(m_hasAsked, true) ? End(LineEnd::Of("KICK_OFFLINE"))
                                               : Ask(GetConstString("NETWORK_UNSTABLE_RETRY_LATER"));
    }
    // The gateway may be there, and the platform behind it silent.
    m_isConnectDue |= m_network.connPlat && PlatNetwork::Instance().IsEnterPlatTimeout();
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
    m_end = {std::move(question)};
    m_network.Exit();
    UIManager::Current()->ClearPopups();
    KeepBox();
}

void PlatformLine::End(LineEnd end) {
    Enter(ended);
    m_end = std::move(end);
    m_network.Exit();
    CommonFunction::StopWaitUI();
    KeepBox();
}

void PlatformLine::Close() {
    if (m_state != closed) Enter(closed);
}

void PlatformLine::KeepBox() {
    if (m_box) return;
    const ClickHandler again = Prompts::Clicked([this] { Enter(lost); });
    const ClickHandler leave = Prompts::Clicked([this] { m_network.Leave(m_end.way); });
    m_box = m_state == asking ? Prompts::ShowOverAll(m_end.words, again, leave, GetConstString("BUTTON_RECONN"))
                              : Prompts::ShowOverAll(m_end.words, leave);
    if (!m_box) return m_network.Leave(m_end.way);  // there is nothing that he could tap
    if (m_end.way == WayOut::ToChoiceOfAccount) m_box->name = "accreditPrompt";
}

}  // namespace hc
