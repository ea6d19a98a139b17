/*
 * Carries messages between a test and the server through two queues in memory: the server's
 * receive call empties one, and each step of the clock empties the other for the test.
 */
#include "tests/session/LocalServer.h"

#include <utility>

#include "schema/msg/MatchTurns.h"

namespace hc {

void LocalServer::Press(InputDirection dir, Command command) {
    Send(msg::MsgID::ClientInputID, msg::ClientInput{.input = TurnInput{dir, command}.Pack()});
}

std::vector<LocalServer::Packet> LocalServer::Step(int milliseconds) {
    m_clock.Skip(std::chrono::milliseconds(milliseconds));
    return std::exchange(m_toClient, {});
}

std::vector<LocalServer::Packet> LocalServer::ServerReceive() {
    return std::exchange(m_toServer, {});
}

void LocalServer::ServerSendPack(Message message) {
    m_toClient.push_back(std::move(message));
}

}  // namespace hc
