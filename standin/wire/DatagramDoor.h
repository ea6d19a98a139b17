// A listening UDP socket, for clients whose connection uses our reliable protocol. A connection belongs to the address
// that opened it. The client chooses the upper half of the connection's id, and the first response supplies the lower
// half.
#pragma once

#include <map>
#include <memory>

#include "standin/wire/Door.h"

namespace hc::standin {

class DatagramDoor : public Door {
public:
    // Throws Error if the port can't be opened.
    DatagramDoor(Service& service, DoorOptions options);
    ~DatagramDoor() override;

    uint16_t port() const override { return m_port->port(); }
    void ListSockets(std::vector<const Socket*>& sockets) const override { sockets.push_back(m_port.get()); }
    bool Read() override;
    void Write() override;

private:
    class Client;

    void Take(const Datagram& datagram);
    void Send(const Endpoint& remote, std::string_view bytes);
    void SendNow(const Endpoint& remote, std::string_view bytes);

    const std::unique_ptr<DatagramPort> m_port;
    std::map<std::pair<uint16_t, std::string>, std::unique_ptr<Client>> m_clients;  // by port and address
    DelayQueue<Datagram> m_arriving, m_leaving;
};

}  // namespace hc::standin
