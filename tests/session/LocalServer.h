// The in-process game server, with the test as its client.
#pragma once

#include <string>
#include <vector>

#include "base/Clock.h"
#include "client/session/match/ILoopbackLink.h"
#include "client/session/match/VirtualGameServer.h"
#include "schema/codec/Codec.h"
#include "schema/ids/MsgID.h"

namespace hc {

class LocalServer : private ILoopbackLink {
public:
    using Packet = Message;

    template <class T>
    void Send(msg::MsgID id, const T& message) {
        m_toServer.push_back({id, Encode(message)});
    }
    void Press(InputDirection dir, Command command);

    // Moves the clock, and lets the server run once. Returns what it has sent since the last call.
    std::vector<Packet> Step(int milliseconds = 10);

private:
    std::vector<Message> ServerReceive() override;
    void ServerSendPack(Message message) override;
    size_t CountWaiting() override { return m_toClient.size(); }

    std::vector<Packet> m_toServer;
    std::vector<Packet> m_toClient;
    ManualClock m_clock;

public:
    VirtualGameServer server{*this, 0.05f};
};

}  // namespace hc
