// A simulated network in memory, for tests. While a MemoryNetwork exists, it replaces the machine's network. So create
// it before everything that has a socket, and destroy it last. It uses Clock and seeded random numbers, so with a
// ManualClock each run is the same.
//
// All host names resolve to this machine, except those that end in ".invalid", which are unknown. So a port alone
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

    // Returns the MemoryNetwork that exists now, or nullptr if there is none.
    static MemoryNetwork* Existing();

    // ---- Disturbing the connections to a server

    enum class Reach {
        open,
        refusing,  // new connections fail immediately; existing ones continue
        silent,    // data doesn't arrive, but there is no error; streams deliver it once the port is `open` again
    };
    void set_reach(uint16_t port, Reach reach);
    // Sets the simulated delay, loss and data rate for the server at this port. They apply in both directions, to all
    // data that is sent from now on.
    void set_quality(uint16_t port, const NetworkConditions& quality);
    // Gives this device another address, as if it had changed from Wi-Fi to the mobile network. All open streams fall
    // silent until it has their address again. It begins with address 1, and 0 stands for no network. Datagrams and
    // web requests don't depend on the address.
    void set_address(int address);
    // Makes this device prefer another network, as if a cable had been plugged in. Unlike after set_address(), open
    // streams continue. It begins with network 1.
    void set_preferred(int network);
    Clock::Duration lookUpTime{};  // how long new connections have to look up the server's name
    // Breaks all open streams to this port. Both ends notice, and data in transit is lost.
    void Cut(uint16_t port);

    // ---- Web requests. They complete immediately. If the server is `silent`, they fail immediately.

    // Serves a web site on this port. An empty `site` closes the port.
    void Serve(uint16_t port, WebSite site);
    size_t breakWebAfter = std::numeric_limits<size_t>::max();  // bytes of a body after which transfers fail
    bool ignoresRanges = false;
    // Returns the URLs of all web requests so far. " from N" follows a URL if only the bytes from N on were requested.
    std::vector<std::string> webRequests() const;

    std::string answerOfGetIPv6;  // if this isn't empty, GetIPv6() returns it instead of its usual result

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
