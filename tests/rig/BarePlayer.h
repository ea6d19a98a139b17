// Somebody else on the stand-ins: no client, only a line on which a test says what it likes. It waits for answers by
// letting time pass, in the way that it is given.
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

namespace hc {

// A stream to a server of this machine. Packets look alike in both directions, so it is a server's line turned round.
class BareLine : public standin::Line, private standin::Service {
public:
    using PassTime = std::function<void()>;

    BareLine(uint16_t port, PassTime passTime);

    void SendBytes(std::string_view bytes) override { m_stream->Send(bytes); }
    // Most requests have to say who asks.
    template <class T>
    void Send(msg::MsgID id, T message) {
        if constexpr (requires { message.acc_id.emplace(); }) {
            if (!message.acc_id) message.acc_id = std::to_string(player);
        }
        Line::Send(id, message);
    }
    // Gives the handshake's result.
    uint32_t ShakeHands(standin::PlayerId as, uint32_t withServer, uint32_t key);

    // The oldest of that id which has come and was not taken yet. Throws Error when none comes in time.
    template <class T>
    T Await(msg::MsgID id, double seconds = 5) {
        return Decode<T>(AwaitBody(id, seconds));
    }
    template <class Response, class Request>
    Response Ask(msg::MsgID id, const Request& request, msg::MsgID answerId) {
        Send(id, request);
        return Await<Response>(answerId);
    }
    // The ids of all that has come and was not taken yet.
    std::vector<msg::MsgID> Waiting();
    bool Has(msg::MsgID id);
    void Forget();
    bool hasEnded();

private:
    void OnPack(Line&, const Pack& pack) override;
    void Read();
    std::string AwaitBody(msg::MsgID id, double seconds);

    const PassTime m_passTime;
    const std::unique_ptr<Stream> m_stream;
    std::deque<std::pair<msg::MsgID, std::string>> m_inbox;
};

class BarePlayer {
public:
    BarePlayer(std::string name, BareLine::PassTime passTime)
        : openId(std::move(name)), m_passTime(std::move(passTime)) {}

    // Verify and Enter; throws Error when either is refused.
    void LogIn();
    const msg::VerifyCDKeyResp& Verify();
    // On a new line, with the session that he has.
    const msg::EnterPlatResp& Enter();
    // By a stream: the stand-ins must relay that way.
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
