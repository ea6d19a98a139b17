// A second player on the stand-ins: no client, only a connection on which a test sends what it likes. While he waits
// for a message, he calls a function of the test that lets time pass.
//
//     BarePlayer other("ann", [&] { client.Frame(); });
//     other.LogIn();
//     const auto room = other.platform->Ask<msg::CreateRoomResp>(CreateRoomReqID, request, CreateRoomRespID);
#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "client/net/sockets/Network.h"
#include "schema/msg/Login.h"
#include "schema/msg/MatchEntry.h"
#include "standin/Options.h"
#include "standin/wire/Line.h"
#include "tests/rig/CallSite.h"

namespace hc {

// A connection to a server on this machine. It reuses the servers' class Line, because packets have the same format in
// both directions.
class BareLine : public standin::Line, private standin::Service {
public:
    using PassTime = std::function<void()>;

    BareLine(uint16_t port, PassTime passTime);

    void SendBytes(std::string_view bytes) override { m_stream->Send(bytes); }
    // Sends a message. If its field `acc_id` is missing, fills in this player's id, which most requests must contain.
    template <class T>
    void Send(msg::MsgID id, T message) {
        if constexpr (requires { message.acc_id.emplace(); }) {
            if (!message.acc_id) message.acc_id = std::to_string(player);
        }
        Line::Send(id, message);
    }
    // Shakes hands with a gateway, and returns the result, which is 0 if it accepts. From then on, messages are
    // obfuscated.
    uint32_t ShakeHands(standin::PlayerId as, uint32_t withServer, uint32_t key);

    // Takes the oldest unread message with this id. If there is none, waits for it, and throws Error if the time is up.
    template <class T>
    T Await(msg::MsgID id, double seconds = 5, CallSite caller = {}) {
        return Decode<T>(AwaitBody(id, seconds, caller));
    }
    template <class Response, class Request>
    Response Ask(msg::MsgID id, const Request& request, msg::MsgID answerId, CallSite caller = {}) {
        Send(id, request);
        return Await<Response>(answerId, 5, caller);
    }
    // Returns the ids of all unread messages.
    std::vector<msg::MsgID> Waiting();
    bool Has(msg::MsgID id);
    // Drops all unread messages.
    void Forget();
    bool hasEnded();

private:
    void OnPack(Line&, const Pack& pack) override;
    void Read();
    std::string AwaitBody(msg::MsgID id, double seconds, const CallSite& caller);

    const PassTime m_passTime;
    const std::unique_ptr<Stream> m_stream;
    std::deque<std::pair<msg::MsgID, std::string>> m_inbox;
};

class BarePlayer {
public:
    BarePlayer(std::string name, BareLine::PassTime passTime)
        : openId(std::move(name)), m_passTime(std::move(passTime)) {}

    // Calls Verify() and Enter(). Throws Error if one of them is refused.
    void LogIn();
    const msg::VerifyCDKeyResp& Verify();
    // Enters the platform on a new connection, with the session from Verify().
    const msg::EnterPlatResp& Enter();
    // Enters a match's relay over TCP. Only possible if the option `relaysByDatagrams` of the stand-ins is off.
    std::unique_ptr<BareLine> EnterRelay(const msg::NotifyGameStart& start);

    standin::PlayerId id() const;

    std::string openId;
    std::string credential = "sesame";
    uint32_t area = 1;
    uint16_t loginPort = standin::kLoginPort;
    msg::VerifyCDKeyResp session;
    msg::EnterPlatResp entry;
    std::unique_ptr<BareLine> platform;

private:
    const BareLine::PassTime m_passTime;
};

}  // namespace hc
