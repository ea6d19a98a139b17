// Looks up host names. A look-up can't be cancelled, so it may end long after the attempt to connect for which it was
// started. If such an attempt has ended without an address, the next one for the same name uses the late result, too.
// Otherwise, a player whose name servers answer slowly could never log in.
//
// A late result is used only once, because it may be wrong. It could come from the portal of a public Wi-Fi, for
// example. And each attempt starts a look-up of its own, because a late one may still be waiting for the name server of
// a network that the device has left.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/net/sockets/Network.h"

namespace hc {

class Resolver {
public:
    // Receives the host's addresses, or an empty list if there is no such host. Any thread may call it, once.
    using OnEnd = std::function<void(std::vector<Endpoint> addresses)>;
    // Starts to look up the name in the background.
    using Start = std::function<void(const std::string& host, uint16_t port, int family, OnEnd onEnd)>;

    explicit Resolver(Start start);

    // `host` may also be an address, which needs no look-up. The result may outlive the resolver.
    std::unique_ptr<HostLookup> LookUp(const std::string& host, uint16_t port, int family);

private:
    struct Query;
    struct LateQueries;
    class Lookup;

    const Start m_start;
    const std::shared_ptr<LateQueries> m_late;
};

// A look-up that is already complete.
class ReadyLookup : public HostLookup {
public:
    explicit ReadyLookup(std::vector<Endpoint> addresses) : m_addresses(std::move(addresses)) {}
    std::optional<std::vector<Endpoint>> Take() override { return m_addresses; }

private:
    const std::vector<Endpoint> m_addresses;
};

}  // namespace hc
