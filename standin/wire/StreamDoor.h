// A listening TCP socket.
#pragma once

#include <memory>

#include "standin/wire/Door.h"

namespace hc::standin {

class StreamDoor : public Door {
public:
    // Throws Error if the port can't be opened.
    StreamDoor(Service& service, DoorOptions options);
    ~StreamDoor() override;

    uint16_t port() const override { return m_listener->port(); }
    void ListSockets(std::vector<const Socket*>& sockets) const override;
    bool Read() override;
    void Write() override;

private:
    class Client;

    void Accept(std::unique_ptr<Stream> stream);

    const std::unique_ptr<StreamListener> m_listener;
    std::vector<std::unique_ptr<Client>> m_clients;
};

}  // namespace hc::standin
