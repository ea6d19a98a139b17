// An IP address and a port, in the form that socket functions need.
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>

#include <cstdint>
#include <optional>
#include <string>

namespace KcpLink {

class Endpoint {
public:
    Endpoint() = default;
    // Returns nullopt if `address` is no numeric IP address.
    static std::optional<Endpoint> Parse(const std::string& address, uint16_t port);
    // Takes an address that a socket function has filled in.
    explicit Endpoint(const sockaddr_storage& address) : m_address(address) {}

    int family() const { return m_address.ss_family; }
    const sockaddr* address() const { return reinterpret_cast<const sockaddr*>(&m_address); }
    socklen_t size() const { return family() == AF_INET6 ? sizeof(sockaddr_in6) : sizeof(sockaddr_in); }
    uint16_t port() const;
    std::string ToString() const;
    // Returns whether a device with this address can reach other networks. Link-local addresses are valid only in their
    // own network, and 0.0.0.0 stands for no address.
    bool isRoutable() const;

    bool operator==(const Endpoint& other) const;

private:
    sockaddr_storage m_address{};
};

}  // namespace KcpLink
