// A port through which clients reach a service. It owns their lines, and ends those that fall silent or can't keep up.
// For trying things, the way through it can be made bad.
#pragma once

#include <random>
#include <vector>

#include "client/net/sockets/DelayLine.h"
#include "client/net/sockets/Network.h"
#include "standin/wire/Line.h"

namespace hc::standin {

struct DoorOptions {
    std::string address = "127.0.0.1";
    uint16_t port = 0;                  // 0: any free one
    std::chrono::seconds patience{30};  // with a silent client
    LineQuality quality{};
};

class Door {
public:
    virtual ~Door() = default;

    virtual uint16_t port() const = 0;
    // Those on which something may arrive.
    virtual void ListSockets(std::vector<const Socket*>& sockets) const = 0;
    // Hands what has arrived to the service.
    virtual void Read() = 0;
    // Moves on what is leaving, and clears away the lines that have ended.
    virtual void Write() = 0;

protected:
    static constexpr size_t kMostLines = 4096;
    static constexpr size_t kMostUnsent = 1 << 22;  // bytes for one client

    Door(Service& service, DoorOptions options) : m_service(service), m_options(std::move(options)) {}

    bool IsSilent(Clock::Duration lastHeard) const { return Clock::Now() - lastHeard > m_options.patience; }

    Service& m_service;
    const DoorOptions m_options;
    std::minstd_rand m_random;  // of the bad way
};

}  // namespace hc::standin
