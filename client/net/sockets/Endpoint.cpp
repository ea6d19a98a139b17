#include "client/net/sockets/Endpoint.h"

#include <arpa/inet.h>

#include <cstring>

namespace KcpLink {
namespace {

const sockaddr_in& V4(const sockaddr_storage& address) {
    return reinterpret_cast<const sockaddr_in&>(address);
}
const sockaddr_in6& V6(const sockaddr_storage& address) {
    return reinterpret_cast<const sockaddr_in6&>(address);
}

}  // namespace

// Tries IPv4 first, then IPv6. inet_pton() accepts no host names, so a name gives nullopt without
// a look-up.
std::optional<Endpoint> Endpoint::Parse(const std::string& address, uint16_t port) {
    sockaddr_storage storage{};
    auto& v4 = reinterpret_cast<sockaddr_in&>(storage);
    if (inet_pton(AF_INET, address.c_str(), &v4.sin_addr) == 1) {
        v4.sin_family = AF_INET;
        v4.sin_port = htons(port);
        return Endpoint(storage);
    }
    auto& v6 = reinterpret_cast<sockaddr_in6&>(storage);
    if (inet_pton(AF_INET6, address.c_str(), &v6.sin6_addr) == 1) {
        v6.sin6_family = AF_INET6;
        v6.sin6_port = htons(port);
        return Endpoint(storage);
    }
    return std::nullopt;
}

uint16_t Endpoint::port() const {
    return ntohs(family() == AF_INET6 ? V6(m_address).sin6_port : V4(m_address).sin_port);
}

std::string Endpoint::ToString() const {
    char text[INET6_ADDRSTRLEN] = "";
    const void* bytes = family() == AF_INET6 ? static_cast<const void*>(&V6(m_address).sin6_addr)
                                             : static_cast<const void*>(&V4(m_address).sin_addr);
    inet_ntop(family() == AF_INET6 ? AF_INET6 : AF_INET, bytes, text, sizeof(text));
    return text;
}

bool Endpoint::isRoutable() const {
    if (family() == AF_INET6) {
        const in6_addr& v6 = V6(m_address).sin6_addr;
        return !IN6_IS_ADDR_LINKLOCAL(&v6) && !IN6_IS_ADDR_UNSPECIFIED(&v6);
    }
    const uint32_t v4 = ntohl(V4(m_address).sin_addr.s_addr);
    return v4 != 0 && v4 >> 16 != 0xA9FE;  // 169.254.0.0/16 is link-local
}

bool Endpoint::operator==(const Endpoint& other) const {
    // The family comes first because it decides which bytes hold the address. So an IPv4 address
    // never equals its IPv6-mapped form.
    if (family() != other.family() || port() != other.port()) return false;
    return family() == AF_INET6
               ? std::memcmp(&V6(m_address).sin6_addr, &V6(other.m_address).sin6_addr, sizeof(in6_addr)) == 0
               : V4(m_address).sin_addr.s_addr == V4(other.m_address).sin_addr.s_addr;
}

}  // namespace KcpLink
