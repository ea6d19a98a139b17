// Some networks reach servers by other addresses than the one that a server names, and only the device knows them.
#pragma once

#include <string>

namespace hc {

struct IPV6Helper {
    struct Address {
        std::string text;
        int family;  // as sockets name it
    };

    // The device's answer for a host: an address, "&&" and "ipv4" or "ipv6".
    static std::string GetIPv6(const std::string& host, const std::string& port);

    static Address getIPType(const std::string& host, const std::string& port);
    static std::string getRealIP(const std::string& host);
};

}  // namespace hc
