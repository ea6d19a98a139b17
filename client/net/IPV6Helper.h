// Asks the device for the address by which its network reaches a server. In some networks it differs from the address
// that the server gives.
#pragma once

#include <string>

namespace hc {

struct IPV6Helper {
    struct Address {
        std::string text;
        int family;  // AF_INET or AF_INET6
    };

    // Returns the device's answer for a host: an address, "&&" and "ipv4" or "ipv6".
    static std::string GetIPv6(const std::string& host, const std::string& port);

    static Address getIPType(const std::string& host, const std::string& port);
    static std::string getRealIP(const std::string& host);
};

}  // namespace hc
