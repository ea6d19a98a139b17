#include "standin/StandIns.h"

#include "base/Format.h"
#include "headless/DataFolder.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Newcomer.h"
#include "standin/LoginServer.h"
#include "standin/Tables.h"
#include "standin/UpdateSite.h"
#include "standin/WebServer.h"
#include "standin/platform/Matches.h"
#include "standin/platform/RequestHandlers.h"
#include "standin/platform/Rooms.h"
#include "standin/wire/DatagramDoor.h"
#include "standin/wire/ServerThread.h"
#include "standin/wire/StreamDoor.h"

namespace hc::standin {

namespace {

// How long a client may be silent. Clients send a heartbeat every three seconds. In a match the limit is lower, since
// the computer takes over a player only when his connection ends.
constexpr std::chrono::seconds kTimeout{30}, kMatchTimeout{10};

}  // namespace

struct StandIns::Servers {
    explicit Servers(Options settings) : options(std::move(settings)) {
        AddRequestHandlers();
        OpenDoors();
        // Hashing a credential is slow, and so are some disks on which the platform saves accounts. Neither may delay
        // the turns of matches, so each server has its own thread.
        loginThread.Start("login stand-in");
        platformThread.Start("platform stand-in", [this] { return Step(); });
        relayThread.Start("relay stand-in", [this] { return relay.Update(); });
    }

    void AddRequestHandlers() {
        AddNewcomerAnswers(platform);
        AddRoleAnswers(platform);
        AddShopAnswers(platform);
        AddEarningAnswers(platform);
        AddAwardAnswers(platform);
        AddRankedAnswers(platform);
        AddFriendAnswers(platform);
        AddAppointmentAnswers(platform);
        AddCommandAnswers(platform);
        entering = platform.onEntering.Add([this](RequestContext& context) {
            if (options.skipsTutorial) SkipTutorial(context);
            if (options.skipsIntroduction) SkipIntroduction(context);
            RecomputeAttributes(context);
            OpenCareer(context);
            MoveToCurrentSeason(context);
            ReopenAdverts(context);
        });
        heartbeats = platform.onHeartbeat.Add([this](PlayerId player) { TellOfMidnight(player); });
    }

    // After midnight, lets the player watch his adverts again, and notifies him of the new day if he had watched any.
    void TellOfMidnight(PlayerId player) {
        // The function sets this through a reference, so Change must have run it before the next
        // line reads the result.
        bool isNews = false;
        platform.Change(player, [&isNews](RequestContext& context) { isNews = ReopenAdverts(context); });
        if (isNews) platform.Tell(player, msg::MsgID::NewDayComeID, msg::NewDayCome());
    }

    // The order matters. A door's real port is known only once it is open, and each server that
    // tells clients of another needs that port: matches the relay's, login the platform's, and the
    // web server the login server's.
    void OpenDoors() {
        login.faults = platform.faults = options.faults;
        const auto at = [this](uint16_t usualPort, std::chrono::seconds timeout, NetworkConditions quality = {}) {
            // Keeps the usual distances between ports. If options.port is 9000, a server whose
            // usual port is two above kWebPort gets 9002. With 0, all doors ask for port 0, and
            // the ports that Open returns are used.
            const auto port = static_cast<uint16_t>(options.port == 0 ? 0 : options.port + usualPort - kWebPort);
            return DoorOptions{options.address, port, timeout, quality};
        };
        const DoorOptions relayDoor = at(kRelayPort, kMatchTimeout, options.relayQuality);
        using enum msg::EndpointProtocol;
        // The same option chooses the door and the protocol, which must agree, or clients would
        // call at the wrong kind of socket.
        matches.relayEndpoint = {.ip = options.address,
                                 .port = options.relaysByDatagrams ? relayThread.Open<DatagramDoor>(relay, relayDoor)
                                                                   : relayThread.Open<StreamDoor>(relay, relayDoor),
                                 .protocol = static_cast<uint32_t>(options.relaysByDatagrams ? ENDPOINT_PROTOCOL_UDP
                                                                                             : ENDPOINT_PROTOCOL_TCP)};
        login.platformPort = platformThread.Open<StreamDoor>(platform, at(kPlatformPort, kTimeout));
        web.emplace(options, loginThread.Open<StreamDoor>(login, at(kLoginPort, kTimeout)));
    }

    // Flushing comes after both updates, so that their results needn't wait for the next step,
    // which may be a second away.
    Clock::Duration Step() {
        rooms.Update();
        matches.Update();
        platform.Flush();
        store.Flush();
        // Matches must be announced and begin on time.
        return std::chrono::milliseconds(rooms.hasTimers() || matches.isLoading() ? 20 : 1000);
    }

    // Members are built in this order and destroyed in reverse. The options come first because the
    // initializers below read them.
    const Options options;
    const Tables tables{DataFolder::DefaultFolder()};
    AccountStore store{options.AccountFile()};
    Sessions sessions;

    LoginServer login{options, store, sessions};
    Platform platform{options, tables, store, sessions};
    // The thread is declared further down and isn't constructed yet at this point, so Relay's
    // constructor may keep the reference but must not use the thread.
    Relay relay{relayThread};
    Matches matches{platform, relay};
    Rooms rooms{platform, matches};
    Subscription entering, heartbeats;

    // Optional because it can be built only when the login server's port is known.
    std::optional<WebServer> web;
    // The platform's thread uses the relay's connections, so it must stop before they are destroyed.
    ServerThread loginThread, relayThread, platformThread;
};

StandIns::StandIns(Options options) : m_servers(std::make_unique<Servers>(std::move(options))) {}

// Defined here because the unique_ptr can delete Servers only where that type is complete.
StandIns::~StandIns() = default;

std::string StandIns::origin() const {
    return m_servers->web->origin();
}

std::string StandIns::ServerConfig(const std::string& otherOrigin) const {
    // With our origin A and another origin B, the lines are A/resourcelist, B/serverlist and
    // B/serverinfo.
    return Format("{0}{1}\n{2}{3}\n{2}{4}\n", origin(), kResourceListPath, otherOrigin.empty() ? origin() : otherOrigin,
                  kServerListPath, kServerStatePath);
}

bool StandIns::hasAccounts() const {
    return m_servers->store.hasPlayers();
}

bool StandIns::hasSaveError() const {
    return m_servers->store.hasSaveError();
}

void StandIns::set_state(const ServerState& state) {
    m_servers->web->set_state(state);
    // The web server guards its state with its own lock, and the login server's flag needs this
    // one. For a moment, the page may therefore already show the new state while logins still
    // follow the old one.
    const auto lock = m_servers->loginThread.Lock();
    m_servers->login.isOpen = state.isOpen;
}

void StandIns::Announce(const std::string& text, uint32_t times, uint32_t secondsBetween) {
    const msg::NoticeToClient notice{.content = text, .interval = secondsBetween, .count = times};
    WithPlatform([&](Platform& platform) {
        for (const PlayerId player : platform.players()) platform.Tell(player, msg::MsgID::NoticeToClientID, notice);
    });
}

void StandIns::WithPlatform(const std::function<void(Platform&)>& work) {
    const auto lock = m_servers->platformThread.Lock();
    work(m_servers->platform);
    // Flushes at once, still under the lock, instead of leaving the results of the work to the
    // next Step.
    m_servers->platform.Flush();
}

// Holds all three locks together, so that no server still uses the old function while another has
// the new one. The servers run on separate threads, so the function must cope with calls from
// several threads at once.
void StandIns::Intercept(const std::function<bool(Line&, const Pack&)>& intercept) {
    const auto loginLock = m_servers->loginThread.Lock();
    const auto platformLock = m_servers->platformThread.Lock();
    const auto relayLock = m_servers->relayThread.Lock();
    m_servers->login.intercept = m_servers->platform.intercept = m_servers->relay.intercept = intercept;
}

}  // namespace hc::standin
