#include "client/session/NetLoading.h"

#include <cmath>
#include <utility>

#include "base/Debug.h"
#include "client/common/Texts.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/PlatNetwork.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "stage/objects/World.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

constexpr double RECONN_CD = 2;

double Now() {
    return World::Instance().time().realNow;
}

bool IsInGame() {
    return NetworkManager::Current()->CurrentGameState == NetworkGameState::InGame;
}

}  // namespace

NetLoading* NetLoading::Current() {
    const UIManager* const manager = UIManager::Current();
    return manager ? dynamic_cast<NetLoading*>(manager->m_uiNetLoading.get()) : nullptr;
}

void NetLoading::OnCreated() {
    m_info = PartOf<Label>(object(), "Info");
    PartOf<Panel>(object(), ".").depth = UIManager::topPanelDepth;
    object().staysAcrossScenes = true;

    NetworkManager* const network = NetworkManager::Current();
    if (!network) return;
    m_subscriptions.push_back(network->onServerConnected.Add([this](NetworkConnType) { OnConnected(); }));
    m_subscriptions.push_back(network->onServerConnectFailed.Add([this](NetworkConnType) { OnConnectFailed(); }));
    // A line that breaks before its gateway has answered is one more connect that failed.
    m_subscriptions.push_back(network->onServerDisconnect.Add([this](NetworkConnType) { OnConnectFailed(); }));
}

void NetLoading::set_play(bool play) {
    Debug::Log(play ? "Show NetLoading" : "Hide NetLoading");
    m_play = play;
    m_reconnDelayed = false;
    object().SetActive(play);
    if (!play) return;
    m_remainTime = waitTime;
    ShowRemainTime();
}

void NetLoading::ReconnectToPS() {
    if (UIWait* const wait = UIWait::Current()) wait->StopWait();
    Debug::Log("_ReconnectToPS");
    NetworkManager::Current()->ReconnectToPS();
    set_play(true);
    m_lastReconnTime = Now();
}

void NetLoading::OnUpdate(const StageTime& time) {
    if (!m_play) return;
    if (m_remainTime < 0) {
        set_play(false);
        if (const auto action = std::exchange(onReconnectTimeOut, {})) action();
        return;
    }
    if (m_reconnDelayed && !isCoolingDown()) Connect();
    ShowRemainTime();
    m_remainTime -= static_cast<float>(time.realDelta);
}

void NetLoading::ShowRemainTime() const {
    const auto seconds = static_cast<int>(std::ceil(m_remainTime));
    m_info->set_text(Format(CommonFunction::GetConstString("RECONNECTING_COUNTDOWN"), seconds));
}

void NetLoading::OnConnected() {
    if (!m_play || !IsInGame()) return;
    set_play(false);
    Debug::Log("Reconnecting successful!");
}

void NetLoading::OnConnectFailed() {
    if (!m_play || !IsInGame()) return;
    Debug::LogFormat("{3} _OnConnectFailed-- remaintime:{0} _lastReconnTime:{1} curtime:{2}", m_remainTime,
                     m_lastReconnTime, Now(), World::Instance().time().frame);
    m_reconnDelayed = true;
}

bool NetLoading::isCoolingDown() const {
    return Now() - m_lastReconnTime < RECONN_CD;
}

void NetLoading::Connect() {
    m_reconnDelayed = false;
    m_lastReconnTime = Now();
    const PlatNetwork& platform = PlatNetwork::Instance();
    NetworkManager::Current()->ConnectToPS(platform.reconnectPlatId, platform.reconnectPort);
}

}  // namespace hc
