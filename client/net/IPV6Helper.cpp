/*
 * Splits the current Network's answer, an address and a family joined by "&&", into the parts that
 * callers use. Only getIPType catches exceptions; those in getRealIP reach the caller.
 */
#include "client/net/IPV6Helper.h"

#include <sys/socket.h>

#include <exception>

#include "base/Debug.h"
#include "base/Text.h"
#include "client/net/sockets/Network.h"

namespace hc {

std::string IPV6Helper::GetIPv6(const std::string& host, const std::string&) {
    return Network::Current().GetIPv6(host);
}

IPV6Helper::Address IPV6Helper::getIPType(const std::string& host, const std::string& port) {
    try {
        const std::string answer = GetIPv6(host, port);
        const auto parts = Split(answer, "&&");
        // "64:ff9b::1&&ipv6" gives {"64:ff9b::1", AF_INET6}. An "&&ipv4" answer falls through, so
        // the host is returned as it was passed in.
        if (parts.size() >= 2 && parts[1] == "ipv6") return {std::string(parts[0]), AF_INET6};
    } catch (const std::exception& exception) {
        Debug::LogFormat("GetIPv6 error:{0}", exception.what());
    }
    return {host, AF_INET};
}

std::string IPV6Helper::getRealIP(const std::string& host) {
    const std::string answer = GetIPv6(host, "");
    const size_t end = answer.find("&&");
    return end == std::string::npos ? host : answer.substr(0, end);
}

}  // namespace hc
