// What a match in play needs of the client around it: the way to its servers, and a few things that only the client
// knows. Main thread only.
#pragma once

#include <cstdint>
#include <ctime>
#include <filesystem>
#include <string>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct CheckFrame;
}

namespace hc {

class ISessionHost {
public:
    virtual ~ISessionHost() = default;

    // ---- messages; dropped while there is no connection
    virtual void SendTurnCheckSum(uint32_t turnID, uint16_t digest) = 0;  // to the game server
    virtual void SendTurnCheckData(const msg::CheckFrame& frame) = 0;     // to the platform
    // Asks the game server for all turns from this one on.
    virtual void SendFrameReq(uint32_t nextTurnID) = 0;

    virtual uint64_t frameCount() const = 0;  // since the start
    // How fast everything on the screen moves.
    virtual void set_timeScale(float scale) = 0;

    virtual std::string accountID() const = 0;
    virtual std::string version() const = 0;               // of game and resources, as shown to the player
    virtual std::filesystem::path dataFolder() const = 0;  // stays when the game is updated
    virtual std::time_t now() const = 0;
};

}  // namespace hc
