// Finds the address at which this device can reach a server. In an IPv6-only network, that could differ from the
// server's IPv4 address. But so far, only a MemoryNetwork can return a different address.
#pragma once

#include <string>

namespace hc {

struct IPV6Helper {
    struct Address {
        std::string text;
        int family;  // AF_INET or AF_INET6
    };

    // Returns the address at which this device can reach a host, followed by "&&ipv4" or "&&ipv6".
    static std::string GetIPv6(const std::string& host, const std::string& port);

    static Address getIPType(const std::string& host, const std::string& port);
    static std::string getRealIP(const std::string& host);
};

}  // namespace hc
