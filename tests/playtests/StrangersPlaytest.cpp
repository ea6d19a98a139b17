// Attacks the stand-in servers with a megabyte of data, over the machine's own network and from a second address.
// Meanwhile a player must be able to log in.
#include <gtest/gtest.h>
#include <sys/socket.h>

#include <algorithm>
#include <fstream>
#include <future>
#include <iostream>
#include <list>
#include <thread>
#include <vector>

#include "base/Files.h"
#include "base/Format.h"
#include "client/net/datagram/RcpEx.h"
#include "client/net/sockets/FileHandle.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Rooms.h"
#include "standin/StandIns.h"
#include "standin/WebServer.h"
#include "tests/base/LogRecorder.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/net/Eventually.h"
#include "tests/rig/BarePlayer.h"

namespace hc {
namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;

constexpr size_t kMegabyte = 1 << 20;
constexpr int kLines = 40;
constexpr int kManyLines = 250;  // more connections than a Door accepts
constexpr int kPacketsOfALogin = 3;
constexpr int kMostBeforeHim = 20;  // packets of the attacker that may be handled during a login

std::string Repeat(const std::string& text, size_t atLeast = kMegabyte) {
    std::string all;
    while (all.size() < atLeast) all += text;
    return all;
}

template <class T>
std::string Packet(msg::MsgID id, const T& message) {
    struct Writer : standin::Line {
        Writer() : Line(Kind::stream) {}
        void SendBytes(std::string_view) override {}
    };
    return Writer().PacketBytes(id, Encode(message));
}

class Stranger {
public:
    Stranger(uint16_t port, std::string_view bytes, int kind = SOCK_STREAM)
        : unsent(bytes), m_socket(socket(AF_INET, kind, 0)) {
        const Endpoint here = *Endpoint::Parse("127.0.0.2", 0), there = *Endpoint::Parse("127.0.0.1", port);
        bind(m_socket.get(), here.address(), here.size());
        connect(m_socket.get(), there.address(), there.size());
    }
    // Sends as much as the socket accepts without waiting.
    void Send() {
        while (!unsent.empty()) {
            const ssize_t count = send(m_socket.get(), unsent.data(), unsent.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
            if (count < 0) return;
            unsent.remove_prefix(static_cast<size_t>(count));
        }
    }
    // Reads until the connection ends, and returns the number of bytes.
    size_t ReadToTheEnd() {
        char bytes[4096];
        size_t all = 0;
        for (ssize_t count = 0; (count = recv(m_socket.get(), bytes, sizeof(bytes), 0)) > 0;) {
            all += static_cast<size_t>(count);
        }
        return all;
    }
    bool isHungUpOn() const {
        char byte = 0;
        const ssize_t count = recv(m_socket.get(), &byte, 1, MSG_DONTWAIT);
        return count == 0 || (count < 0 && errno != EAGAIN);
    }

    std::string_view unsent;

private:
    const FileHandle m_socket;
};

// The clock advances by a fixed time with each update of the servers, so a slow machine causes no time-outs.
class strangers : public testing::Test {
protected:
    strangers() {
        std::filesystem::create_directory(m_site.path() / "7");
        WriteFile(m_site.path() / "7/Android.zip", std::string(10 * kMegabyte, 'z'));
        for (m_port = static_cast<uint16_t>(20'000 + getpid() % 20'000 / 4 * 4); !m_servers; m_port += 4) {
            try {
                m_servers.emplace(standin::Options{
                    .updates = m_site.path(), .port = m_port, .skipsIntroduction = true, .hashRounds = 10});
                break;
            } catch (const Error&) {
                // Another program uses one of these four ports.
            }
        }
        m_servers->Intercept([this](const auto&, const auto&) {
            ++m_served;
            return false;
        });
        LogIn("friend");
        std::ofstream("/proc/self/clear_refs") << 5;  // resets the peak of this process's memory
        m_before = PeakMemory();
    }

    // Logs in like a client: fetches the server list, and enters the platform.
    std::unique_ptr<BarePlayer> LogIn(const std::string& name) {
        Network::Current().Get({.url = m_servers->origin() + standin::kServerListPath});
        auto player = std::make_unique<BarePlayer>(name, [this] {
            std::this_thread::sleep_for(1ms);  // lets the player's packets arrive first
            clock.Advance(kPass);
        });
        player->loginPort = login();
        player->LogIn();
        return player;
    }
    // Repeats the attack on another thread, and expects that a player can log in meanwhile.
    void ExpectNobodyIsKeptOut(const char* what, const std::function<void()>& attack) {
        attack();
        std::jthread stranger([&](const std::stop_token& stop) {
            for (; !stop.stop_requested(); std::this_thread::sleep_for(1ms)) attack();
        });
        clock.Advance(3 * kPass);
        for (int i = 0; i < 2; ++i) {
            m_served = 0;
            EXPECT_NO_THROW(LogIn("friend")) << what;
            const int before = m_served - kPacketsOfALogin;
            std::cout << what << ": " << before << " before him\n";
            EXPECT_LE(before, kMostBeforeHim) << what;
        }
        ExpectLittleMemory(what);
    }
    void ExpectLittleMemory(const char* what) const { EXPECT_LT(PeakMemory() - m_before, 100) << what; }
    // Returns the peak of this process's memory, in megabytes.
    static long PeakMemory() {
        const std::string status = ReadFile("/proc/self/status").value();
        return std::stol(status.substr(status.find("VmHWM:") + 6)) / 1024;
    }

    void StopServers() { m_servers.reset(); }

    uint16_t web() const { return m_port; }
    uint16_t login() const { return m_port + 1; }
    uint16_t platform() const { return m_port + 2; }
    uint16_t relay() const { return m_port + 3; }

    ManualClock clock;

private:
    static constexpr Clock::Duration kPass = 100us;  // how far the clock advances for each update of the servers

    const TemporaryFolder m_site;
    uint16_t m_port = 0;
    std::optional<standin::StandIns> m_servers;
    int m_served = 0;  // packets that the servers have received from anybody
    long m_before = 0;
};

TEST_F(strangers, FloodingWebServerDoesntBlockPlayers) {
    const std::string get = "GET /updates/Android/7/Android.zip HTTP/1.1\r\nHost: here\r\n";
    const auto knock = [&](const char* what, const std::string& bytes, int lines) {
        std::list<Stranger> all;
        for (int i = 0; i < lines; ++i) all.emplace_back(web(), bytes);
        ExpectNobodyIsKeptOut(what, [&] { std::ranges::for_each(all, &Stranger::Send); });
        clock.Skip(6s);
        std::ranges::for_each(all, &Stranger::ReadToTheEnd);
        ExpectLittleMemory(what);
    };
    knock("thousands of ranges", get + "Range: bytes=" + Repeat("0-,", 7500) + "0-\r\n\r\n", kLines);
    knock("a head without an end", get + Repeat("More: of it\r\n"), 1);
    knock("a line without an end", get + Repeat("x"), 1);
    knock("an address without an end", "GET /" + Repeat("x", 8000) + " HTTP/1.1\r\n\r\n", kLines);
    knock("downloads that nobody reads", get + "\r\n", kLines);
    knock("requests that don't go on", "GET", kManyLines);
}

// A client that sends a byte at a time is never silent, and its request never gets too long. So there must be a time
// limit.
TEST_F(strangers, SlowHttpRequestTimesOutAfterFiveSeconds) {
    std::list<Stranger> all;
    for (int i = 0; i < kLines; ++i) all.emplace_back(web(), "");
    int drops = 0;
    const auto drip = [&] {
        for (Stranger& stranger : all) {
            stranger.unsent = "x";
            stranger.Send();
        }
        ++drops;
    };
    const auto areGone = [&] { return std::ranges::all_of(all, &Stranger::isHungUpOn); };
    ExpectNobodyIsKeptOut("requests that drip", drip);
    EXPECT_FALSE(areGone());
    for (int second = 0; second < 6; ++second) {
        clock.Skip(1s);
        std::this_thread::sleep_for(30ms);  // lets the bytes arrive
        drip();
    }
    EXPECT_TRUE(Eventually([&] { return drip(), areGone(); }));
    EXPECT_LT(drops, 5000);
}

// Players behind one router have the same address, and share a slow connection.
TEST_F(strangers, ThirtyTwoSlowDownloadsFromOneAddressSucceed) {
    std::list<Stranger> all;
    for (int i = 0; i < 32; ++i) all.emplace_back(web(), "GET /updates/Android/7/Android.zip HTTP/1.0\r\n\r\n");
    std::ranges::for_each(all, &Stranger::Send);
    std::this_thread::sleep_for(7s);  // the web library uses the real clock, so clock.Skip() has no effect here
    // All read at the same time. Otherwise the last ones would be silent for too long on a busy machine.
    std::vector<std::future<size_t>> downloads;
    for (Stranger& stranger : all) {
        downloads.push_back(std::async(std::launch::async, &Stranger::ReadToTheEnd, &stranger));
    }
    for (std::future<size_t>& download : downloads) EXPECT_GT(download.get(), 10 * kMegabyte);
}

// In a school, all players may have the same address.
TEST_F(strangers, OneAddressHasThirtyTwoConnectionsAndTheNextRefusalIsLogged) {
    LogRecorder log;
    std::list<Stranger> school;
    for (int i = 0; i < 32; ++i) school.emplace_back(platform(), "");
    for (int i = 0; i < 2; ++i) {
        Stranger late(platform(), "");
        EXPECT_TRUE(Eventually([&] { return clock.Advance(1ms), late.isHungUpOn(); }));
    }
    EXPECT_TRUE(std::ranges::none_of(school, &Stranger::isHungUpOn));
    StopServers();
    const std::vector<std::string> expected = {
        "error: Stand-in: A connection from 127.0.0.2 was refused, because this address has too many connections."};
    EXPECT_EQ(log.Take(), expected);
}

TEST_F(strangers, FloodingLoginAndPlatformDoesntBlockPlayers) {
    const auto flood = [&](const char* what, uint16_t port, const std::string& bytes, int lines) {
        std::list<Stranger> all;
        for (int i = 0; i < lines; ++i) {
            all.emplace_back(port, std::string_view(bytes).substr(0, kMegabyte / static_cast<size_t>(lines)));
        }
        ExpectNobodyIsKeptOut(what, [&] { std::ranges::for_each(all, &Stranger::Send); });
    };
    const std::string logins =
        Repeat(Packet(VerifyCDKeyID, msg::VerifyCDKey{.open_id = "stranger", .access_token = "guess"}));
    flood("logins on one line", login(), logins, 1);
    flood("logins on many lines", login(), logins, kManyLines);
    const std::string greetings =
        Repeat(Packet(GatewayHandshakeReqID, msg::GatewayHandshakeReq{.acc_id = "1", .dest_srv_id = 1}) +
               Packet(EnterPlatID, msg::EnterPlat{.player_id = "1", .session = "guess"}));
    flood("entries", platform(), greetings, kManyLines);
    for (const uint16_t port : {login(), platform()}) {
        flood("silence", port, "", kManyLines);
        flood("rubbish", port, Repeat("\1\2\3"), kLines);
    }
    const std::unique_ptr<BarePlayer> guest = LogIn("guest");
    const msg::CreateRoomReq request{.match_type = msg::MatchType::MT_NORMAL, .league_type = msg::LeagueType::LT_ROOM};
    guest->platform->SendBytes(Repeat(guest->platform->PacketBytes(CreateRoomReqID, Encode(request))));
    ExpectNobodyIsKeptOut("requests of a guest", [&] { guest->platform->Forget(); });
}

TEST_F(strangers, FloodingRelayWithDatagramsDoesntBlockPlayers) {
    const std::string opening(18, '\0');
    ExpectNobodyIsKeptOut("conversations", [&] {
        for (int i = 0; i < 1000; ++i) Stranger(relay(), opening, SOCK_DGRAM).Send();
    });
    Stranger stranger(relay(), "", SOCK_DGRAM);
    KcpLink::RcpEx rcp(0, KcpLink::ReliableDefines::IPV4_SIZES, [&](auto datagram) {
        stranger.unsent = datagram;
        stranger.Send();
    });
    rcp.Send("connect" + Repeat(std::string("\0\1", 2)));
    ExpectNobodyIsKeptOut("a flood in one conversation",
                          [&, tick = uint32_t(0)]() mutable { rcp.Update(tick += 100); });
}

}  // namespace
}  // namespace hc
