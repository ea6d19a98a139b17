#include "standin/Server.h"

#include <ctime>

#include "base/Crc16.h"
#include "base/LittleEndian.h"
#include "schema/msg/Connection.h"

namespace hc {

std::string Server::PacketBytes(msg::MsgID id, std::string body, bool isEncrypted) const {
    const PackPtr pack = NewPack(id, static_cast<uint32_t>(body.size()));
    if (isEncrypted && cipher.enDecrypt(body)) pack->SetEncrypted();
    pack->BodyBuffer.Assign(std::move(body));
    std::string bytes = pack->Assembly();
    AppendLittleEndian(bytes, Crc16::Of(bytes));
    return bytes;
}

void Server::Receive(std::string_view bytes) {
    while (!bytes.empty()) {
        if (!m_pack) m_pack = NewPack();
        if (!m_pack->FillPack(bytes)) return;
        const PackPtr pack = std::exchange(m_pack, nullptr);
        std::string body = pack->BodyBuffer.GetByteBuffer();
        if (pack->IsEncrypted() && cipher.enDecrypt(body)) pack->BodyBuffer.Assign(std::move(body));
        m_answer(*this, *pack);
    }
}

void AnswerAsGateway(Server& server, const Pack& pack) {
    if (pack.MessageID == msg::MsgID::GatewayHandshakeReqID) {
        const auto request = pack.Deserialize<msg::GatewayHandshakeReq>();
        server.Send(msg::MsgID::GatewayHandshakeRespID, msg::GatewayHandshakeResp{.server_id = request.dest_srv_id});
    } else if (pack.MessageID == msg::MsgID::HeartbeatID) {
        const msg::Heartbeat heartbeat{.server_time = static_cast<double>(std::time(nullptr))};
        server.Send(msg::MsgID::HeartbeatID, heartbeat, true);
    }
}

}  // namespace hc
