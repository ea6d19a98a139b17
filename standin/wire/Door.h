// A listening socket of a service. It owns the connections ("lines") that it accepts, and closes those that fall silent
// or can't keep up. So that no client can keep others waiting, a pass serves one packet of each line, and an address
// may have only a few lines. For tests it can simulate a bad network.
#pragma once

#include <random>
#include <utility>
#include <vector>

#include "client/net/sockets/DelayQueue.h"
#include "client/net/sockets/Network.h"
#include "standin/wire/Line.h"

namespace hc::standin {

struct DoorOptions {
    std::string address = "127.0.0.1";
    uint16_t port = 0;                  // 0: any free one
    std::chrono::seconds patience{30};  // with a silent client
    NetworkConditions quality{};
    size_t mostLines = 200;  // three doors and the web share the files of a process
    size_t mostOfOneAddress = 16;
};

class Door {
public:
    virtual ~Door() = default;

    virtual uint16_t port() const = 0;
    // Those on which something may arrive.
    virtual void ListSockets(std::vector<const Socket*>& sockets) const = 0;
    // Hands what has arrived to the service. Tells whether there is more of it.
    virtual bool Read() = 0;
    // Moves on what is leaving, and clears away the lines that have ended.
    virtual void Write() = 0;

protected:
    static constexpr size_t kMostUnsent = 1 << 22;  // bytes for one client

    Door(Service& service, DoorOptions options) : m_service(service), m_options(std::move(options)) {}

    // For one line more, if so many stand, and so many of them are from its own address.
    bool HasRoom(size_t lines, std::ptrdiff_t neighbours) const {
        return lines < m_options.mostLines && std::cmp_less(neighbours, m_options.mostOfOneAddress);
    }

    bool IsSilent(const Line& line) const {
        constexpr std::chrono::seconds kPatienceWithStrangers{5};
        return Clock::Now() - line.lastHeard() > (line.hasSpoken() ? m_options.patience : kPatienceWithStrangers);
    }

    Service& m_service;
    const DoorOptions m_options;
    std::minstd_rand m_random;  // of the bad way
};

}  // namespace hc::standin
