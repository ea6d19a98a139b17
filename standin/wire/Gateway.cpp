/*
 * Routes each packet of a line by whether its handshake has succeeded. While `line.server` is 0,
 * packets go only to ShakeHands(), which sets it when KeyFor() returns a key. Later packets reach
 * Serve().
 */
#include "standin/wire/Gateway.h"

#include "base/ParseNumber.h"
#include "schema/msg/Connection.h"

namespace hc::standin {

namespace {

constexpr uint32_t kHeartbeatTimeout = 16;  // seconds without a returned heartbeat after which a client disconnects

}  // namespace

void Gateway::OnPack(Line& line, const Pack& pack) {
    if (line.server == 0) return ShakeHands(line, pack);
    if (pack.MessageID == msg::MsgID::HeartbeatID) {
        line.Send(msg::MsgID::HeartbeatID, msg::Heartbeat{.server_time = static_cast<double>(Clock::UnixSeconds())});
    }
    Serve(line, pack);
}

void Gateway::ShakeHands(Line& line, const Pack& pack) {
    // Anything sent before the handshake is dropped without an answer, and the line stays
    // unassigned.
    if (pack.MessageID != msg::MsgID::GatewayHandshakeReqID) return;
    const auto request = pack.Deserialize<msg::GatewayHandshakeReq>();
    const auto player = ParseOr<PlayerId>(request.acc_id);
    msg::GatewayHandshakeResp answer{.server_id = request.dest_srv_id, .heartbeat_timeout = kHeartbeatTimeout};
    if (const std::optional<uint32_t> key = KeyFor(player, request.dest_srv_id)) {
        line.player = player;
        line.server = request.dest_srv_id;
        line.cipher.setSecretKey(*key);
    } else {
        answer.result = Code(msg::ErrorID::LOGIN_SERVER_CLOSED);
        line.HangUp();
    }
    line.Send(msg::MsgID::GatewayHandshakeRespID, answer);
}

}  // namespace hc::standin
