// Handles the login server's response. If the login was successful, remembers the account on this device, and continues
// to the platform if the player has pressed start. After a refusal, shows the player the reason. NetworkManager owns
// the only instance.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "base/Event.h"
#include "client/net/IClientSocket.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
struct VerifyCDKeyResp;
}  // namespace zarn::proto::msg

namespace hc {

class NetworkConn;

class LoginMsgHandler {
public:
    LoginMsgHandler();

    void VerifyCDKeyRespHandle(const PackPtr& pack);
    // If the player waits in the queue of the chosen login server, asks it again, and returns true. He keeps his place
    // as long as the connection stays open. Returns false if it isn't open any more, or if the server hasn't answered
    // for a minute. Then the caller should open a new connection.
    bool AskAgainInQueue();
    // Returns whether the server has put the player in its queue. After any other answer, the client closes the
    // connection.
    bool IsQueue(const NetworkConn& conn) const { return m_queue.lock().get() == &conn; }

    // ---- for the login screen
    // Raised for each response before it is handled, unless LoginNetwork::isAutoPlatReq is set.
    Event<msg::ErrorID> OnVerifyCDKeyRes;
    // Raised when the player has logged in manually, and may choose a server.
    Event<> onVerified;
    // Raised for the two refusals that the login screen shows itself: LOGIN_RESOURCE_VERSION_ERROR and
    // LOGIN_SERVER_CLOSED. This class shows all others except LOGIN_QUEUE.
    Event<msg::ErrorID> onLoginRefused;

private:
    void OnRefused(const msg::VerifyCDKeyResp& resp);
    void OnAccepted(const msg::VerifyCDKeyResp& resp);

    std::weak_ptr<NetworkConn> m_queue;    // the connection whose server has put the player in its queue
    std::optional<double> m_askedAgainAt;  // time of the first request since the queue's last answer; Clock::Seconds()
    Subscription m_answers;
};

}  // namespace hc
