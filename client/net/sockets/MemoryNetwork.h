// A network inside the process. While one lives it is the network, so make it before, and end it after, everything that
// has a socket. It goes by the one Clock and by seeded chance: under a ManualClock each run is like the last.
//
// All hosts are this one, except those whose names end in ".invalid"; so a server is known by its port, and by that a
// test says whose lines it wants to spoil. May be used from any thread.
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

    // None while the machine's own network is in use.
    static MemoryNetwork* Existing();

    // ---- Spoiling the way to a server

    enum class Reach {
        open,
        refusing,  // connects fail at once; lines that stand go on
        silent,    // nothing gets through and nobody is told; streams deliver what they hold once it is open again
    };
    void set_reach(uint16_t port, Reach reach);
    // For streams and datagrams, from now on.
    void set_quality(uint16_t port, const NetworkConditions& quality);
    // Breaks the streams that stand: both ends notice, and what was under way is lost.
    void Cut(uint16_t port);

    // ---- The web. It takes no time: a silent server fails at once.

    // An empty site closes the port.
    void Serve(uint16_t port, WebSite site);
    size_t breakWebAfter = std::numeric_limits<size_t>::max();  // bytes of each body
    bool ignoresRanges = false;
    // Every address that was asked for, with " from N" after it for a range.
    std::vector<std::string> webRequests() const;

    std::string answerOfGetIPv6;  // empty: the usual one

    // ---- As a network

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
