// What a stranger can do to everybody else with a megabyte, on the machine's own network. He comes from an address of
// his own, and somebody logs in meanwhile.
#include <gtest/gtest.h>
#include <sys/socket.h>

#include <cmath>
#include <fstream>
#include <iostream>
#include <list>
#include <thread>

#include "base/Files.h"
#include "base/Format.h"
#include "client/net/datagram/RcpEx.h"
#include "client/net/sockets/FileHandle.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Rooms.h"
#include "standin/StandIns.h"
#include "standin/WebServer.h"
#include "tests/base/TemporaryFolder.h"
#include "tests/rig/BarePlayer.h"

namespace hc {
namespace {

using namespace std::chrono_literals;
using enum msg::MsgID;

constexpr size_t kMegabyte = 1 << 20;
constexpr int kLines = 40;
constexpr int kManyLines = 160;    // far more than one address may have
constexpr double kMostDelay = 25;  // in logins just before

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
    explicit Stranger(uint16_t port, int kind = SOCK_STREAM) : m_socket(socket(AF_INET, kind, 0)) {
        const Endpoint here = *Endpoint::Parse("127.0.0.2", 0), there = *Endpoint::Parse("127.0.0.1", port);
        bind(m_socket.get(), here.address(), here.size());
        connect(m_socket.get(), there.address(), there.size());
    }
    // As much as leaves until he is stopped.
    void Send(std::string_view bytes, const std::stop_token& stop) {
        while (!bytes.empty() && !stop.stop_requested()) {
            const ssize_t count = send(m_socket.get(), bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
            if (count < 0 && errno != EAGAIN) return;
            if (count > 0) bytes.remove_prefix(static_cast<size_t>(count));
            if (count < 0) std::this_thread::sleep_for(1ms);
        }
    }

private:
    const FileHandle m_socket;
};

class strangers : public testing::Test {
protected:
    strangers() {
        std::filesystem::create_directory(m_site.path() / "7");
        WriteFile(m_site.path() / "7/Android.zip", std::string(10 * kMegabyte, 'z'));
        for (m_port = static_cast<uint16_t>(20'000 + getpid() % 20'000 / 4 * 4); !m_servers; m_port += 4) {
            try {
                m_servers.emplace(
                    standin::Options{.updates = m_site.path(), .port = m_port, .skipsIntroduction = true});
                break;
            } catch (const Error&) {
                // Somebody else has one of these four.
            }
        }
        LogIn();
        std::ofstream("/proc/self/clear_refs") << 5;  // the peak counts from here
        m_before = PeakMemory();
    }

    // From the server list into the hall. Gives the seconds that it took.
    double LogIn() {
        const double start = Clock::Seconds();
        Network::Current().Get({.url = m_servers->origin() + standin::kServerListPath});
        BarePlayer friendly(Format("friend {0}", ++m_friends), [] { std::this_thread::sleep_for(1ms); });
        friendly.loginPort = login();
        friendly.LogIn();
        return Clock::Seconds() - start;
    }
    // While that goes on.
    void ExpectNobodyIsKeptOut(const char* what, const std::function<void(std::stop_token)>& attack) {
        double usual = 0;
        for (int i = 0; i < 3; ++i) usual = std::max(usual, LogIn());
        std::jthread stranger(attack);
        for (int i = 0; i < 2; ++i) {
            std::this_thread::sleep_for(200ms);
            const double delay = LogIn() / usual;
            std::cout << what << ": " << std::lround(delay) << " times as long, " << PeakMemory() - m_before << " MB\n";
            EXPECT_LT(delay, kMostDelay) << what;
        }
        EXPECT_LT(PeakMemory() - m_before, 100) << what;
    }
    // Megabytes.
    static long PeakMemory() {
        const std::string status = ReadFile("/proc/self/status").value();
        return std::stol(status.substr(status.find("VmHWM:") + 6)) / 1024;
    }

    uint16_t web() const { return m_port; }
    uint16_t login() const { return m_port + 1; }
    uint16_t platform() const { return m_port + 2; }
    uint16_t relay() const { return m_port + 3; }

private:
    const TemporaryFolder m_site;
    uint16_t m_port = 0;
    std::optional<standin::StandIns> m_servers;
    int m_friends = 0;
    long m_before = 0;
};

TEST_F(strangers, KeepNobodyFromTheWeb) {
    const std::string get = "GET /updates/Android/7/Android.zip HTTP/1.1\r\nHost: here\r\n";
    const auto knock = [&](const std::string& bytes, int lines) {
        return [&, bytes, lines](const std::stop_token& stop) {
            std::list<Stranger> all;
            for (int i = 0; i < lines; ++i) all.emplace_back(web()).Send(bytes, stop);
            while (!stop.stop_requested()) std::this_thread::sleep_for(1ms);
        };
    };
    ExpectNobodyIsKeptOut("thousands of ranges",
                          knock(get + "Range: bytes=" + Repeat("0-,", 7500) + "0-\r\n\r\n", kLines));
    ExpectNobodyIsKeptOut("a head without an end", knock(get + Repeat("More: of it\r\n"), 1));
    ExpectNobodyIsKeptOut("a line without an end", knock(get + Repeat("x"), 1));
    ExpectNobodyIsKeptOut("an address without an end",
                          knock("GET /" + Repeat("x", 8000) + " HTTP/1.1\r\n\r\n", kLines));
    ExpectNobodyIsKeptOut("downloads that nobody reads", knock(get + "\r\n", kLines));
    ExpectNobodyIsKeptOut("requests that don't go on", knock("GET", kLines));
}

TEST_F(strangers, KeepNobodyFromLoginAndPlatform) {
    const auto flood = [&](uint16_t port, const std::string& bytes, int lines) {
        return [=](const std::stop_token& stop) {
            std::list<Stranger> all;
            for (int i = 0; i < lines; ++i) all.emplace_back(port);
            for (Stranger& stranger : all) stranger.Send(std::string_view(bytes).substr(0, kMegabyte / lines), stop);
            while (!stop.stop_requested()) std::this_thread::sleep_for(1ms);
        };
    };
    const std::string logins =
        Repeat(Packet(VerifyCDKeyID, msg::VerifyCDKey{.open_id = "stranger", .access_token = "guess"}));
    ExpectNobodyIsKeptOut("logins on one line", flood(login(), logins, 1));
    ExpectNobodyIsKeptOut("logins on many lines", flood(login(), logins, kManyLines));
    const std::string greetings =
        Repeat(Packet(GatewayHandshakeReqID, msg::GatewayHandshakeReq{.acc_id = "1", .dest_srv_id = 1}) +
               Packet(EnterPlatID, msg::EnterPlat{.player_id = "1", .session = "guess"}));
    ExpectNobodyIsKeptOut("entries", flood(platform(), greetings, kManyLines));
    for (const uint16_t port : {login(), platform()}) {
        ExpectNobodyIsKeptOut("silence", flood(port, "", 100));
        ExpectNobodyIsKeptOut("rubbish", flood(port, Repeat("\1\2\3"), kLines));
    }
    ExpectNobodyIsKeptOut("requests of a guest", [&](const std::stop_token& stop) {
        BarePlayer guest("guest", [] { std::this_thread::sleep_for(1ms); });
        guest.loginPort = login();
        guest.LogIn();
        const msg::CreateRoomReq request{.match_type = msg::MatchType::MT_NORMAL,
                                         .league_type = msg::LeagueType::LT_ROOM};
        guest.platform->SendBytes(Repeat(guest.platform->PacketBytes(CreateRoomReqID, Encode(request))));
        for (; !stop.stop_requested(); std::this_thread::sleep_for(1ms)) guest.platform->Forget();
    });
}

TEST_F(strangers, KeepNobodyOutWithDatagrams) {
    ExpectNobodyIsKeptOut("conversations", [&](const std::stop_token& stop) {
        for (size_t sent = 0; sent < kMegabyte && !stop.stop_requested(); sent += 18) {
            Stranger(relay(), SOCK_DGRAM).Send(std::string(18, '\0'), stop);
        }
    });
    ExpectNobodyIsKeptOut("a flood in one conversation", [&](const std::stop_token& stop) {
        Stranger stranger(relay(), SOCK_DGRAM);
        KcpLink::RcpEx rcp(0, KcpLink::ReliableDefines::IPV4_SIZES, [&](auto bytes) { stranger.Send(bytes, stop); });
        rcp.Send("connect" + Repeat(std::string("\0\1", 2)));
        for (uint32_t tick = 0; !stop.stop_requested(); tick += 100) rcp.Update(tick);
    });
}

}  // namespace
}  // namespace hc
