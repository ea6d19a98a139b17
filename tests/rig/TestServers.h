// The stand-in servers of a test, on a network in memory. The test can disturb connections, replace responses and
// change accounts. The servers continue when the client restarts.
//
//     client.servers().Refuse<msg::VerifyCDKeyResp>(VerifyCDKeyID, VerifyCDKeyRespID, LOGIN_SERVER_BUSY, 3);
//     client.servers().network().Cut(standin::kPlatformPort);
//     client.servers().Change([](standin::Account& account) { account.Give(2, 5000); });
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "client/net/sockets/MemoryNetwork.h"
#include "standin/StandIns.h"

namespace hc {

namespace standin {
class Account;
}

class TestServers {
public:
    // Returns the default options of a test's servers: fast password hashes, and new accounts that skip the
    // introduction.
    static standin::Options UsualOptions() { return {.skipsIntroduction = true, .hashRounds = 10, .seed = 1}; }

    // Creates a network in memory, unless the test already has one.
    explicit TestServers(standin::Options settings = UsualOptions());
    ~TestServers();

    // Returns the network, with which a test can cut connections, and make a port refuse, fall silent or lose data. The
    // ports are standin::kWebPort, kLoginPort, kPlatformPort and kRelayPort.
    MemoryNetwork& network() { return *MemoryNetwork::Existing(); }
    // Returns the servers, to open and close them, set the notice, and send announcements.
    standin::StandIns& standIns() { return *m_standIns; }

    // Ends all connections, sessions, rooms and matches. Accounts are kept if the options have a home folder, as those
    // of a TestClient do.
    void Stop() { m_standIns.reset(); }
    void Restart();
    bool hasSaveError() const { return m_standIns && m_standIns->hasSaveError(); }
    standin::Options options;  // changes take effect at the next Restart()

    // --- the player who entered the platform last

    standin::PlayerId player() const;
    // Changes the player's account. If there is a message for the change, the platform sends it to his client.
    // Otherwise the client receives the change at his next login. If the change raises the club's level, the awards for
    // it are already paid, so that they don't interrupt the test.
    void Change(const std::function<void(standin::Account&)>& change);
    standin::Account account();
    template <class T>
    void Push(msg::MsgID id, const T& message) {
        PushBody(id, Encode(message));
    }
    void PushBody(msg::MsgID id, std::string body);
    // Tells the player that his room is closed. When he next asks for his room, he has none.
    void CloseRoom(msg::ErrorID reason);

    // --- requests to login server, platform and relay

    using Reply = std::function<void(standin::Line& line, const Pack& request)>;
    // The next `times` requests with this id don't reach their server. Instead, `reply` is called for each.
    void Replace(msg::MsgID request, Reply reply, int times = 1);
    void Swallow(msg::MsgID request, int times = 1) {
        Replace(
            request, [](standin::Line&, const Pack&) {}, times);
    }
    // The next request with this id reaches the platform only after the client has reconnected, at its first heartbeat.
    void PostponeUntilReconnection(msg::MsgID request);
    template <class Response>
    void Refuse(msg::MsgID request, msg::MsgID answerId, msg::ErrorID reason, int times = 1) {
        Response answer;
        answer.result = standin::Code(reason);
        Replace(
            request, [=](standin::Line& line, const Pack&) { line.Send(answerId, answer); }, times);
    }
    // Receives every request first. If it returns true, neither a replacement nor the server receives the request.
    std::function<bool(standin::Line& line, const Pack& request)> meddler;
    // Whether a request that lacks a required text fails the test. Turn this off in tests that send invalid requests.
    bool wantsAllTexts = true;
    // Returns the bodies of all requests with this id that have arrived, with the obfuscation removed.
    const std::vector<std::string>& Heard(msg::MsgID request) { return m_heard[request]; }

private:
    struct Replacement {
        Reply reply;
        int times = 0;
    };

    bool Intercept(standin::Line& line, const Pack& pack);

    std::optional<MemoryNetwork> m_network;
    std::map<msg::MsgID, Replacement> m_replacements;
    std::map<msg::MsgID, std::vector<std::string>> m_heard;
    standin::PlayerId m_player = 0;
    std::unique_ptr<standin::StandIns> m_standIns;
};

}  // namespace hc
