// A listening socket of a service. It owns the connections ("lines") that it accepts, and closes those that fall silent
// or can't keep up. So that no client can keep others waiting, each call of Read() handles at most one packet of a
// line, and an address may have only a few lines. For tests, a door can simulate a bad network.
#pragma once

#include <random>
#include <string_view>
#include <utility>
#include <vector>

#include "client/net/sockets/DelayQueue.h"
#include "client/net/sockets/Network.h"
#include "standin/wire/Line.h"
#include "standin/wire/RefusalLog.h"

namespace hc::standin {

// Limits the connections of one address, behind which a whole school may play.
inline constexpr size_t kMostLinesPerAddress = 32;

struct DoorOptions {
    std::string address = "127.0.0.1";
    uint16_t port = 0;                 // 0: any free port
    std::chrono::seconds timeout{30};  // how long a client may be silent
    NetworkConditions quality{};
    size_t mostLines = 200;  // limited, since three doors and the web server share the process's file descriptors
    size_t mostLinesPerAddress = kMostLinesPerAddress;
};

class Door {
public:
    virtual ~Door() = default;

    virtual uint16_t port() const = 0;
    // Adds the sockets that the server's thread waits for.
    virtual void ListSockets(std::vector<const Socket*>& sockets) const = 0;
    // Passes packets that have arrived to the service. Returns whether there are more.
    virtual bool Read() = 0;
    // Sends what is due, and removes the lines that have ended.
    virtual void Write() = 0;

protected:
    static constexpr size_t kMostUnsent = 1 << 22;  // bytes; a client that is further behind is disconnected

    Door(Service& service, DoorOptions options) : m_service(service), m_options(std::move(options)) {}

    // Returns whether another connection from `address` can be accepted. `lines` connections are already open, and
    // `neighbours` of them have the same address.
    bool HasRoom(std::string_view address, size_t lines, std::ptrdiff_t neighbours) {
        const bool hasRoom = lines < m_options.mostLines;
        if (hasRoom && std::cmp_less(neighbours, m_options.mostLinesPerAddress)) return true;
        m_refusals.Log(address, hasRoom ? "this address has too many connections" : "there are too many connections");
        return false;
    }

    bool IsSilent(const Line& line) const {
        constexpr std::chrono::seconds kStrangerTimeout{5};
        return Clock::Now() - line.lastHeard() > (line.hasSpoken() ? m_options.timeout : kStrangerTimeout);
    }

    Service& m_service;
    const DoorOptions m_options;
    std::minstd_rand m_random;  // for simulating a bad network

private:
    RefusalLog m_refusals;
};

}  // namespace hc::standin
