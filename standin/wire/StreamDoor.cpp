#include "standin/wire/StreamDoor.h"

#include <algorithm>
#include <set>
#include <string_view>

namespace hc::standin {

class StreamDoor::Client : public Line {
public:
    Client(StreamDoor& door, std::unique_ptr<Stream> stream)
        : Line(Kind::stream), address(stream->remote()), m_door(door), m_stream(std::move(stream)) {}

    const std::string address;
    bool wasServed = false;  // the last Read() handled a packet of this client; more may be waiting
    const Socket* socket() const { return m_stream.get(); }

    void SendBytes(std::string_view bytes) override {
        if (quality().isPerfect()) return m_stream->Send(bytes);
        m_leaving.PutInOrder(std::string(bytes), quality(), m_door.m_random);
    }

    void ReadSocket() {
        for (int reads = 0; reads < kMostPieces; ++reads) {
            std::string bytes = m_stream->Receive();
            if (bytes.empty()) break;
            m_arriving.PutInOrder(std::move(bytes), quality(), m_door.m_random);
        }
        m_isBroken = m_stream->Advance() == Stream::State::ended;
    }

    void TakeArrived() {
        while (const std::optional<std::string> bytes = m_arriving.Take()) Take(*bytes);
    }

    void Flush() {
        while (const std::optional<std::string> bytes = m_leaving.Take()) m_stream->Send(*bytes);
    }

    bool hasEnded() const {
        const size_t unsent = m_stream->unsent();
        return (m_isBroken && m_arriving.empty() && !hasUnread()) || (isEnding() && m_leaving.empty() && unsent == 0) ||
               unsent > kMostUnsent || m_door.IsSilent(*this);
    }

private:
    static constexpr int kMostPieces = 16;  // maximum that one ReadSocket() receives

    const NetworkConditions& quality() const { return m_door.m_options.quality; }

    StreamDoor& m_door;
    const std::unique_ptr<Stream> m_stream;
    DelayQueue<std::string> m_arriving, m_leaving;
    bool m_isBroken = false;
};

StreamDoor::StreamDoor(Service& service, DoorOptions options)
    : Door(service, std::move(options)), m_listener(Network::Current().Listen(m_options.address, m_options.port)) {}

StreamDoor::~StreamDoor() = default;

void StreamDoor::ListSockets(std::vector<const Socket*>& sockets) const {
    for (const auto& client : m_clients) {
        if (!client->hasUnread()) sockets.push_back(client->socket());
    }
    sockets.push_back(m_listener.get());
}

void StreamDoor::Accept(std::unique_ptr<Stream> stream) {
    const auto neighbours = std::ranges::count(m_clients, stream->remote(), &Client::address);
    if (HasRoom(stream->remote(), m_clients.size(), neighbours)) {
        m_clients.push_back(std::make_unique<Client>(*this, std::move(stream)));
    }
}

// Reads from a connection only when all its earlier packets have been handled, so that a flood of packets can't fill
// the server's memory. A packet may take long to handle, for example a login. So each call handles a packet of only one
// connection of each address, and a client with many connections delays only itself.
bool StreamDoor::Read() {
    while (std::unique_ptr<Stream> stream = m_listener->Accept()) Accept(std::move(stream));
    if (m_clients.empty()) return false;
    std::vector<const Socket*> sockets;
    for (const auto& client : m_clients) sockets.push_back(client->socket());
    const std::vector<bool> isReady = Socket::WaitForAny(sockets, {});
    std::set<std::string_view> served;  // addresses that have had their packet in this call
    for (size_t i = 0; i < m_clients.size(); ++i) {
        Client& client = *m_clients[i];
        if (isReady[i] && !client.hasUnread()) client.ReadSocket();
        client.TakeArrived();
        client.wasServed = client.hasUnread() && served.insert(client.address).second;
        if (client.wasServed || !client.hasUnread()) client.ServeNext(m_service);
    }
    std::stable_partition(m_clients.begin(), m_clients.end(), [](const auto& client) { return !client->wasServed; });
    return std::ranges::any_of(m_clients, [](const auto& client) { return client->hasUnread(); });
}

void StreamDoor::Write() {
    std::erase_if(m_clients, [this](const std::unique_ptr<Client>& client) {
        client->Flush();
        if (!client->hasEnded()) return false;
        m_service.OnEnded(*client);
        return true;
    });
}

}  // namespace hc::standin
