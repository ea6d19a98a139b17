// Asks the login server to verify the account with which the player has logged in. LoginMsgHandler handles the
// response.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Singleton.h"

namespace hc {

class LoginNetwork : public Singleton<LoginNetwork> {
public:
    // Sets the address from a text like "host:port"; an empty text changes nothing. Throws FormatError if the port is
    // missing or invalid.
    void SetServerIp(std::string_view address);
    void ConnectToLS();
    // Returns false only if no server area is chosen.
    bool VerifyCDKeyReq();

    std::string serverIp;
    uint16_t serverPort = 0;
    // Whether the player has pressed start. If so, the request asks for no list of server areas, and the client
    // continues to the platform after the response.
    bool isAutoPlatReq = false;
    bool canVerifyReq = true;  // whether to send the request when the login server is connected
};

}  // namespace hc
