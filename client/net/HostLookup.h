// Looks up the address of a host without making anybody wait. The system can't break a look-up off, so the thread that
// does it belongs to nobody: it ends by itself when the system gives up, and touches only what it shares with us.
#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>

#include "client/net/datagram/Endpoint.h"

namespace hc {

class HostLookup {
public:
    HostLookup(const std::string& host, uint16_t port, int family);

    // Waits up to this time for the end of the look-up, and tells whether it has come.
    bool Wait(std::chrono::milliseconds time = {}) const;
    // None when there is no such host.
    const std::optional<KcpLink::Endpoint>& endpoint() const;

private:
    struct State;
    std::shared_ptr<State> m_state;
};

}  // namespace hc
