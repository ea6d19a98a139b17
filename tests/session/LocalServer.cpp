#include "tests/session/LocalServer.h"

#include <utility>

#include "schema/msg/MatchEntry.h"
#include "schema/msg/MatchTurns.h"

namespace hc {

void LocalServer::Press(InputDirection dir, Command command) {
    Send(msg::MsgID::ClientInputID, msg::ClientInput{.input = TurnInput{dir, command}.Pack()});
}

std::vector<LocalServer::Packet> LocalServer::Step(int milliseconds) {
    m_clock.Step(std::chrono::milliseconds(milliseconds));
    const std::lock_guard guard(m_lock);
    return std::exchange(m_toClient, {});
}

void LocalServer::ServerUpdate() {
    std::vector<Packet> packets;
    {
        const std::lock_guard guard(m_lock);
        packets.swap(m_toServer);
    }
    VirtualGameServer& at = *VirtualGameServer::Instance();
    for (const auto& [id, body] : packets) {
        switch (id) {
            case msg::MsgID::EnterGameSrvID:
                at.OnEnterGameSrv();
                break;
            case msg::MsgID::GameBeginReqID:
                at.OnGameBegin(Decode<msg::GameBeginReq>(body));
                break;
            case msg::MsgID::ClientInputID:
                at.AddInput(Decode<msg::ClientInput>(body));
                break;
            case msg::MsgID::InstructionReqID:
                at.OnInstructionReq(Decode<msg::InstructionReq>(body));
                break;
            default:
                break;
        }
    }
}

void LocalServer::ServerSendPack(msg::MsgID id, std::string body) {
    const std::lock_guard guard(m_lock);
    m_toClient.push_back({id, std::move(body)});
}

}  // namespace hc
