// What the connections need to know of the rest of the client, and what they tell it. Whoever owns the connections
// implements it, and outlives them.
#pragma once

#include <cstdint>
#include <string>

namespace hc {

class INetworkHost {
public:
    virtual ~INetworkHost() = default;

    // Asked on every thread that sends.
    virtual std::string accountId() const = 0;  // of the account that plays, as a text; goes into packet headers
    virtual std::string platformAccountId() const = 0;  // of the login that the gateway shall accept
    virtual uint32_t platformServerId() const = 0;
    virtual uint32_t gameServerId() const = 0;

    // Heartbeats bring these, on the threads that receive. They must not wait for the main thread, which may be waiting
    // for them to end.
    virtual void SetServerTime(int64_t seconds) = 0;
    virtual void RequestAccountCheck() = 0;
    // Since the player left the game, by the server's clock; 0 while it is in front.
    virtual int64_t SecondsInBackground() const = 0;

    // On the main thread.
    virtual bool CanReconn() const = 0;
    virtual void ClosePlatConn() = 0;
    virtual void ConnectToPS() = 0;  // where the platform was last
};

}  // namespace hc
