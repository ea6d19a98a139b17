// The in-process server with a test in the place of its client.
#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "client/session/ILoopbackLink.h"
#include "client/session/VirtualGameServer.h"
#include "schema/codec/Codec.h"
#include "schema/ids/MsgID.h"
#include "tests/session/StepClock.h"

namespace hc {

class LocalServer : private ILoopbackLink {
public:
    struct Packet {
        msg::MsgID id;
        std::string body;
    };

    template <class T>
    void Send(msg::MsgID id, const T& message) {
        const std::lock_guard guard(m_lock);
        m_toServer.push_back({id, Encode(message)});
    }
    void Press(InputDirection dir, Command command);

    // One pass, so much later. Returns everything that was sent until then.
    std::vector<Packet> Step(int milliseconds = 10);

private:
    void ServerUpdate() override;
    void ServerSendPack(msg::MsgID id, std::string body) override;

    std::mutex m_lock;
    std::vector<Packet> m_toServer;
    std::vector<Packet> m_toClient;
    StepClock m_clock;

public:
    VirtualGameServer server{*this, m_clock};
};

}  // namespace hc
