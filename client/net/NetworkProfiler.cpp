#include "client/net/NetworkProfiler.h"

#include <algorithm>
#include <exception>

#include "base/Debug.h"
#include "base/Errors.h"
#include "client/common/ClientStatus.h"
#include "client/common/ServerTime.h"
#include "client/net/NetworkConn.h"
#include "schema/msg/Connection.h"

namespace hc {
namespace {

using std::chrono::milliseconds;

constexpr milliseconds m_heartInterval{3000};
constexpr float MIN_TIMEOUT = 6.5f;  // seconds: two heartbeat intervals, and time for the answer
constexpr int64_t MAX_SECONDS_AWAY = 300;
constexpr double MAX_SERVER_TIME = 1e12;  // seconds; a larger value is invalid

}  // namespace

// Platform and game servers expect slightly different heartbeat intervals.
NetworkProfiler::NetworkProfiler()
    : m_plat(m_heartInterval + milliseconds(50), m_heartInterval + milliseconds(50))
    , m_game(m_heartInterval, m_heartInterval + milliseconds(100)) {
    // Creates these singletons now. Other threads will use them, but only the main thread may create them.
    ClientStatus::Instance();
    ServerTime::Instance();
}

void NetworkProfiler::Destroy() {
    m_plat.Quit();
    m_game.Quit();
}

HeartbeatThread& NetworkProfiler::HeartbeatOf(NetworkConnType type) {
    return type == NetworkConnType::ePlatformServer ? m_plat : m_game;
}

void NetworkProfiler::Start(const std::shared_ptr<NetworkConn>& conn) {
    if (!conn) return;
    const bool isPlatform = conn->m_type() == NetworkConnType::ePlatformServer;
    HeartbeatThread& heartbeat = HeartbeatOf(conn->m_type());
    Debug::LogFormat("NetworkProfiler.{0}.Start, {1}", isPlatform ? "m_plat" : "m_game", heartbeat.ping.started());
    heartbeat.Start(conn);
}

void NetworkProfiler::Stop(NetworkConnType type) {
    Debug::LogFormat("NetworkProfiler.Stop, {0}", type);
    HeartbeatOf(type).Stop();
}

void NetworkProfiler::LowerTimeout(NetworkConnType type, float seconds) {
    float& timeout = type == NetworkConnType::ePlatformServer ? m_platTimeoutSeconds : m_gameTimeoutSeconds;
    if (seconds > 0) timeout = std::min(timeout, std::max(seconds, MIN_TIMEOUT));
}

void NetworkProfiler::RestartTimeout(NetworkConnType type) {
    (type == NetworkConnType::ePlatformServer ? m_platRestart : m_gameRestart) = Clock::Milliseconds();
}

bool NetworkProfiler::isPlatSilent() const {
    return m_plat.ping.CheckTimeOut(Clock::Milliseconds(), MIN_TIMEOUT);
}

// Until MIN_TIMEOUT has passed, an answer may be to a heartbeat that was sent before `time`.
bool NetworkProfiler::HasPlatAnsweredSince(int64_t time) const {
    return m_plat.ping.HasReceivedSince(time + static_cast<int64_t>(MIN_TIMEOUT * 1000));
}

void NetworkProfiler::UpdateTime(NetworkConnType type, const msg::Heartbeat& heartbeat) {
    try {
        IOwner* const told = owner;
        if (told && type == NetworkConnType::ePlatformServer) told->RequestAccountCheck();
        if (!(heartbeat.server_time >= 0 && heartbeat.server_time < MAX_SERVER_TIME)) {
            throw FormatError(Format("The server's time is {0}.", heartbeat.server_time));
        }
        const int64_t now = static_cast<int64_t>(heartbeat.server_time) + 1;
        ClientStatus& status = ClientStatus::Instance();
        // The game may have gone into the background before the server time was known. In that case, AppPauseTime is
        // unknown, so the pause is measured from now on.
        if (!ServerTime::Instance().mTimeHasInit()) status.AppPauseTime = now;
        ServerTime::Instance().set_mTime(now);
        if (status.appPaused && now - status.AppPauseTime > MAX_SECONDS_AWAY) {
            m_plat.HangUp();
            m_game.HangUp();
        }
        HeartbeatOf(type).ping.Refresh(Clock::Milliseconds());
    } catch (const std::exception& exception) {
        Debug::LogError(exception.what());
    }
}

void NetworkProfiler::Update() {
    if (!owner || !owner.load()->CanReconn()) return;
    for (const HeartbeatThread* heartbeat : {&m_plat, &m_game}) {
        const auto conn = heartbeat->conn();
        if (conn && conn->IsStranded()) return conn->SetEventState(NetworkEvent::disconnected, "Change of network");
    }
    const auto isLost = [now = Clock::Milliseconds()](const CustomPing& ping, float timeout, int64_t restart) {
        return ping.CheckTimeOut(now, timeout) && static_cast<float>(now - restart) > timeout * 1000;
    };
    // Reports only one lost connection at a time: losing the platform also ends the game connection.
    const HeartbeatThread* silent = isLost(m_plat.ping, m_platTimeoutSeconds, m_platRestart)   ? &m_plat
                                    : isLost(m_game.ping, m_gameTimeoutSeconds, m_gameRestart) ? &m_game
                                                                                               : nullptr;
    const auto conn = silent ? silent->conn() : nullptr;
    if (conn) conn->SetEventState(NetworkEvent::disconnected, "Heartbeat Timeout");
}

}  // namespace hc
