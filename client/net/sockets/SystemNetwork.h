// The machine's own network: its sockets, its resolver, and the web through libcurl.
#pragma once

#include "client/net/sockets/FileHandle.h"
#include "client/net/sockets/Network.h"
#include "client/net/sockets/Resolver.h"

namespace hc {

// Opens a socket for SystemNetwork, or for a server that uses another library. `kind` is SOCK_STREAM or SOCK_DGRAM. A
// stream socket also listens. Throws Error if the address or the port can't be used.
FileHandle OpenAt(const std::string& address, uint16_t port, int kind);
uint16_t PortOf(const FileHandle& socket);

class SystemNetwork : public Network {
public:
    // `webTimeout` is how long a web server may be silent before a request fails.
    explicit SystemNetwork(std::chrono::seconds webTimeout = std::chrono::seconds(20));

    std::unique_ptr<Stream> Connect(const std::string& host, uint16_t port, int family) override;
    std::unique_ptr<StreamListener> Listen(const std::string& address, uint16_t port) override;
    std::unique_ptr<DatagramPort> Bind(const std::string& address, uint16_t port) override;
    std::unique_ptr<HostLookup> LookUp(const std::string& host, uint16_t port, int family) override;
    void Get(const WebRequest& request, std::stop_token stop = {}) override;
    Clock::Duration pause() const override { return {}; }

private:
    const std::chrono::seconds m_webTimeout;
    Resolver m_resolver;
};

}  // namespace hc
