// Asks the login server to verify the account that the player has signed in with. LoginMsgHandler takes the answer.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Singleton.h"

namespace hc {

class LoginNetwork : public Singleton<LoginNetwork> {
public:
    // "host:port"; nothing changes for an empty text. Throws FormatError when there is no such port.
    void SetServerIp(std::string_view address);
    void ConnectToLS();
    // False only when no server area is chosen.
    bool VerifyCDKeyReq();

    std::string serverIp;
    uint16_t serverPort = 0;
    // The player wants to play: no list of areas is asked for, and the answer leads straight on to the platform.
    bool isAutoPlatReq = false;
    bool canVerifyReq = true;
};

}  // namespace hc
