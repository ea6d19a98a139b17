// The stand-in servers of a test, on a network in memory, and the ways in which a test can meddle with them. They
// outlive a restart of the client.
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
    // Quick hashes, and accounts that need no introduction.
    static standin::Options UsualOptions() { return {.skipsIntroduction = true, .hashRounds = 10, .seed = 1}; }

    // Makes a network in memory, unless the test has one already.
    explicit TestServers(standin::Options settings = UsualOptions());
    ~TestServers();

    // Cuts lines, and makes ports refuse, fall silent or lose: standin::kWebPort, kLoginPort, kPlatformPort, kRelayPort.
    MemoryNetwork& network() { return *MemoryNetwork::Existing(); }
    // Opens and closes the servers, sets the notice, sends announcements.
    standin::StandIns& standIns() { return *m_standIns; }

    // Lines, sessions, rooms and matches end. Accounts stay if the options name a home, as a TestClient's do.
    void Stop() { m_standIns.reset(); }
    void Restart();
    bool isRefusedByDisk() const { return m_standIns && m_standIns->isRefusedByDisk(); }
    standin::Options options;  // a change counts from the next restart

    // --- the player who entered the platform last

    standin::PlayerId player() const;
    // He is told what has changed, as far as the platform tells such things; the rest he sees at his next entry.
    void Change(const std::function<void(standin::Account&)>& change);
    standin::Account account();
    template <class T>
    void Push(msg::MsgID id, const T& message) {
        PushBody(id, Encode(message));
    }
    void PushBody(msg::MsgID id, std::string body);

    // --- requests, to whichever server they go

    using Reply = std::function<void(standin::Line& line, const Pack& request)>;
    // The next so many of them don't reach their server, and get this in place of its answer.
    void Replace(msg::MsgID request, Reply reply, int times = 1);
    void Swallow(msg::MsgID request, int times = 1) {
        Replace(
            request, [](standin::Line&, const Pack&) {}, times);
    }
    template <class Response>
    void Refuse(msg::MsgID request, msg::MsgID answerId, msg::ErrorID reason, int times = 1) {
        Response answer;
        answer.result = standin::Code(reason);
        Replace(
            request, [=](standin::Line& line, const Pack&) { line.Send(answerId, answer); }, times);
    }
    // Sees every request before anything else does, and keeps it from its server by answering true.
    std::function<bool(standin::Line& line, const Pack& request)> meddler;
    // A request without one of its required texts fails the test. A test that sends rubbish switches that off.
    bool wantsAllTexts = true;
    // The bodies of all that have come, in the clear.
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
