// The machine's own network: its sockets, its resolver, and the web through libcurl.
#pragma once

#include "client/net/sockets/Network.h"

namespace hc {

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
