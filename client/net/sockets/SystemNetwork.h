// The machine's own network: its sockets, its resolver, and the web through libcurl.
#pragma once

#include "client/net/sockets/FileHandle.h"
#include "client/net/sockets/Network.h"

namespace hc {

// A socket for whoever serves it with a library of his own; one for streams listens. Throws Error when address or port
// can't be had.
FileHandle OpenAt(const std::string& address, uint16_t port, int kind);
uint16_t PortOf(const FileHandle& socket);

class SystemNetwork : public Network {
public:
    // A web server that says nothing for this long has failed.
    explicit SystemNetwork(std::chrono::seconds webPatience = std::chrono::seconds(20)) : m_webPatience(webPatience) {}

    std::unique_ptr<Stream> Connect(const std::string& host, uint16_t port, int family) override;
    std::unique_ptr<StreamListener> Listen(const std::string& address, uint16_t port) override;
    std::unique_ptr<DatagramPort> Bind(const std::string& address, uint16_t port) override;
    std::unique_ptr<HostLookup> LookUp(const std::string& host, uint16_t port, int family) override;
    void Get(const WebRequest& request, std::stop_token stop = {}) override;
    Clock::Duration pause() const override { return {}; }

private:
    const std::chrono::seconds m_webPatience;
};

}  // namespace hc
