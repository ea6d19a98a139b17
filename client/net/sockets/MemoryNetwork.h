// A simulated network in memory, for tests. While a MemoryNetwork exists, it replaces the machine's network. So create
// it before everything that has a socket, and destroy it afterwards. It uses the one Clock and seeded random numbers,
// so under a ManualClock each run is the same.
//
// All host names lead to this machine, except those that end in ".invalid", which are unknown. So a port alone
// identifies a server, and tests use it to choose whose connections to disturb. Any thread may use the network.
#pragma once

#include <limits>

#include "client/net/sockets/DelayQueue.h"
#include "client/net/sockets/Network.h"
#include "client/net/sockets/WebPage.h"

namespace hc {

class MemoryNetwork : public Network {
public:
    explicit MemoryNetwork(uint32_t seed = 1);
    ~MemoryNetwork() override;
    MemoryNetwork(const MemoryNetwork&) = delete;
    MemoryNetwork& operator=(const MemoryNetwork&) = delete;

    // Returns nullptr while the machine's own network is in use.
    static MemoryNetwork* Existing();

    // ---- Disturbing the connections to a server

    enum class Reach {
        open,
        refusing,  // new connections fail at once; open ones continue
        silent,    // nothing gets through, but there is no error; once open again, streams deliver what they hold
    };
    void set_reach(uint16_t port, Reach reach);
    // Applies to what streams and datagram sockets send from now on.
    void set_quality(uint16_t port, const NetworkConditions& quality);
    // Breaks all open streams. Both ends notice, and data under way is lost.
    void Cut(uint16_t port);

    // ---- Web requests. They take no time, and a silent server fails at once.

    // Serves a web site on this port. An empty `site` closes the port.
    void Serve(uint16_t port, WebSite site);
    size_t breakWebAfter = std::numeric_limits<size_t>::max();  // bytes of a body after which transfers fail
    bool ignoresRanges = false;
    // Returns all requested addresses, with " from N" after those that ask for a range.
    std::vector<std::string> webRequests() const;

    std::string answerOfGetIPv6;  // replaces the result of GetIPv6(), unless empty

    // ---- Interface of Network

    std::unique_ptr<Stream> Connect(const std::string& host, uint16_t port, int family) override;
    std::unique_ptr<StreamListener> Listen(const std::string& address, uint16_t port) override;
    std::unique_ptr<DatagramPort> Bind(const std::string& address, uint16_t port) override;
    std::unique_ptr<HostLookup> LookUp(const std::string& host, uint16_t port, int family) override;
    std::string GetIPv6(const std::string& host) override;
    void Get(const WebRequest& request, std::stop_token stop = {}) override;
    Clock::Duration pause() const override { return std::chrono::milliseconds(5); }

private:
    struct Hub;
    struct Line;
    class End;
    class Door;
    class Mailbox;

    const std::shared_ptr<Hub> m_hub;
};

}  // namespace hc
