// Takes the login server's answer: remembers the account on this device and goes on to the platform, or tells the
// player why not. The network manager owns it.
#pragma once

#include <cstdint>

#include "base/Event.h"
#include "client/net/IClientSocket.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
struct VerifyCDKeyResp;
}  // namespace zarn::proto::msg

namespace hc {

class LoginMsgHandler {
public:
    LoginMsgHandler();

    void VerifyCDKeyRespHandle(const PackPtr& pack);

    // ---- for the login screen
    // First thing for each answer, unless it leads straight on to the platform.
    Event<msg::ErrorID> OnVerifyCDKeyRes;
    // The player has signed in by hand, and may choose a server now.
    Event<> onVerified;
    // The three refusals whose popups are the screen's own: LOGIN_RESOURCE_VERSION_ERROR, LOGIN_SERVER_CLOSED and
    // LOGIN_ACCESS_TOKEN_FAILED. All others are shown here.
    Event<msg::ErrorID> onLoginRefused;

private:
    void OnRefused(const msg::VerifyCDKeyResp& resp);
    void OnAccepted(const msg::VerifyCDKeyResp& resp);

    Subscription m_answers;
};

}  // namespace hc
