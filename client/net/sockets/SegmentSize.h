// Keeps the TCP packets that this client and its servers exchange below 1,280 bytes, the smallest limit that an IPv6
// network may have. Some VPNs and tunnels drop longer packets without notice.
#pragma once

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace hc {

// Call this before connect(), because the server is told about the limit when it accepts the connection.
inline void LimitSegments(int socket) {
    constexpr int kLongestSegment = 1280 - 60;  // without the headers of IPv6 and TCP
    setsockopt(socket, IPPROTO_TCP, TCP_MAXSEG, &kLongestSegment, sizeof(kLongestSegment));
}

}  // namespace hc
