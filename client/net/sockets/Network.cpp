/*
 * Selects the simulated network while a MemoryNetwork exists and the system's otherwise, for
 * Current() as well as for waiting, where simulated sockets count as ready at once and real ones
 * are polled by their descriptors.
 */
#include "client/net/sockets/Network.h"

#include <poll.h>

#include <cerrno>
#include <cstring>
#include <ctime>

#include "base/Format.h"
#include "client/net/sockets/MemoryNetwork.h"
#include "client/net/sockets/SystemNetwork.h"

namespace hc {

// Construct this right after the failing call, since other calls may overwrite `errno`.
PortError::PortError(const std::string& address, uint16_t port)
    : Error(Format("{0}, port {1}, can't be used: {2}.", address, port, std::strerror(errno))) {}

void Socket::Wait(Clock::Duration atMost) const {
    const Socket* const self = this;
    WaitForAny({&self, 1}, atMost);
}

std::vector<bool> Socket::WaitForAny(std::span<const Socket* const> sockets, Clock::Duration atMost) {
    std::vector<bool> isReady(sockets.size(), true);
    if (MemoryNetwork::Existing()) return isReady;

    std::vector<pollfd> waits;
    waits.reserve(sockets.size());
    for (const Socket* socket : sockets) {
        const Interest interest = socket->interest();
        waits.push_back({interest.handle, static_cast<short>(interest.wantsToWrite ? POLLIN | POLLOUT : POLLIN), 0});
    }
    // A ManualClock doesn't advance during a wait, so there is nothing to wait for.
    const int64_t nanoseconds = Clock::isManual() ? 0 : std::max<int64_t>(atMost.count(), 0);
    // 1.5 seconds become 1 and 500'000'000, because the second field must stay below one billion.
    const timespec time = {static_cast<std::time_t>(nanoseconds / 1'000'000'000),
                           static_cast<long>(nanoseconds % 1'000'000'000)};
    ppoll(waits.data(), waits.size(), &time, nullptr);
    // ppoll() ignores negative descriptors and reports no event for them, so a socket without a
    // descriptor is called ready here. Hang-ups and errors also set `revents`, although they
    // weren't asked for.
    for (size_t i = 0; i < waits.size(); ++i) isReady[i] = waits[i].fd < 0 || waits[i].revents != 0;
    return isReady;
}

Network& Network::Current() {
    static SystemNetwork system;  // shared by all threads
    if (MemoryNetwork* memory = MemoryNetwork::Existing()) return *memory;
    return system;
}

}  // namespace hc
