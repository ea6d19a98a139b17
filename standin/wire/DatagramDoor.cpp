#include "standin/wire/DatagramDoor.h"

#include <algorithm>
#include <utility>

#include "base/Debug.h"
#include "base/LittleEndian.h"
#include "client/net/datagram/RcpEx.h"
#include "standin/accounts/Secrets.h"

namespace hc::standin {

namespace {

using namespace std::chrono_literals;
namespace Rcp = KcpLink::ReliableDefines;

constexpr uint64_t kServerBits = 0xFFFFFFFF;
constexpr std::string_view kOpening = "connect";
constexpr auto kResendPause = 10ms;   // interval between checks for data to resend
constexpr auto kLingerTimeout = 2s;   // time to deliver the remaining data when a connection is closed
constexpr int kMostDatagrams = 2000;  // maximum that one Read() receives

}  // namespace

class DatagramDoor::Client : public Line {
public:
    Client(DatagramDoor& door, const Endpoint& remote, uint64_t openingId)
        : Line(Kind::datagrams)
        , m_door(door)
        , m_remote(remote)
        , m_id(openingId | Secrets::Key())
        , m_rcp(m_id, remote.family() == AF_INET6 ? Rcp::IPV6_SIZES : Rcp::IPV4_SIZES,
                [this](std::string_view datagram) { m_door.Send(m_remote, datagram); }) {}

    bool HasId(uint64_t id) const { return id == m_id || id == (m_id & ~kServerBits); }

    void SendBytes(std::string_view bytes) override {
        m_rcp.Send(bytes);
        m_nextUpdate = {};
    }

    void Input(std::string_view datagram) {
        // Flush() updates the protocol's clock, which Input() needs to measure the round-trip time.
        Flush();
        m_nextUpdate = {};
        m_isBroken |= !m_rcp.Input(datagram);
    }

    void Serve() {
        TakePieces();
        ServeNext(m_door.m_service);
        TakePieces();
    }

    void Flush() {
        if (Clock::Now() < m_nextUpdate) return;
        m_rcp.Update(static_cast<uint32_t>(Clock::Milliseconds()));
        m_nextUpdate = Clock::Now() + kResendPause;
        if (isEnding() && !m_lingerEnd) m_lingerEnd = Clock::Now() + kLingerTimeout;
    }

    bool hasEnded() const {
        const size_t unsent = m_rcp.unconfirmed();
        return m_isBroken || unsent > kMostUnsent || m_door.IsSilent(*this) ||
               (m_lingerEnd && (unsent == 0 || Clock::Now() > *m_lingerEnd));
    }

    // Tells the client that the connection is closed: sends a datagram that has only an id and a trailer.
    void SayGoodbye() {
        std::string goodbye;
        AppendLittleEndian(goodbye, m_id);
        goodbye.append(Rcp::TRAILER_SIZE, '\0');
        m_door.Send(m_remote, goodbye);
    }

private:
    // Takes new data from the protocol only when the service has handled all earlier data. Until then, the data fills
    // the protocol's receive window, and a full window makes the client wait.
    void TakePieces() {
        while (!hasUnread()) {
            const std::optional<std::string> piece = m_rcp.Recv();
            if (!piece) return;
            Take(StripHandshake(*piece));
        }
    }

    // Removes the word "connect" from the first data of a client, which may also contain its first packet. The response
    // "welcome" is sent separately, because the client discards the first data that it receives.
    std::string_view StripHandshake(std::string_view piece) {
        if (std::exchange(m_isOpen, true)) return piece;
        if (!piece.starts_with(kOpening)) {
            m_isBroken = true;
            return {};
        }
        SendBytes("welcome");
        Flush();
        return piece.substr(kOpening.size());
    }

    DatagramDoor& m_door;
    const Endpoint m_remote;
    const uint64_t m_id;
    KcpLink::RcpEx m_rcp;
    Clock::Duration m_nextUpdate{};
    std::optional<Clock::Duration> m_lingerEnd;
    bool m_isOpen = false;
    bool m_isBroken = false;
};

DatagramDoor::DatagramDoor(Service& service, DoorOptions options)
    : Door(service, std::move(options)), m_port(Network::Current().Bind(m_options.address, m_options.port)) {}

DatagramDoor::~DatagramDoor() = default;

bool DatagramDoor::Read() {
    for (int count = 0; count < kMostDatagrams; ++count) {
        std::optional<Datagram> datagram = m_port->Receive();
        if (!datagram) break;
        m_arriving.PutDatagram(std::move(*datagram), m_options.quality, m_random);
    }
    while (const std::optional<Datagram> datagram = m_arriving.Take()) Take(*datagram);
    for (const auto& [from, client] : m_clients) client->Serve();
    return std::ranges::any_of(m_clients, [](const auto& entry) { return entry.second->hasUnread(); });
}

void DatagramDoor::Take(const Datagram& datagram) {
    if (datagram.bytes.size() < Rcp::CONVERSATION_SIZE + Rcp::TRAILER_SIZE) return;
    const auto id = ReadLittleEndian<uint64_t>(datagram.bytes);
    const std::pair from(datagram.remote.port(), datagram.remote.ToString());
    auto at = m_clients.find(from);
    if (at == m_clients.end()) {
        const auto isNeighbour = [&](const auto& entry) { return entry.first.second == from.second; };
        if ((id & kServerBits) != 0) return;
        if (!HasRoom(from.second, m_clients.size(), std::ranges::count_if(m_clients, isNeighbour))) return;
        at = m_clients.emplace(from, std::make_unique<Client>(*this, datagram.remote, id)).first;
    }
    if (at->second->HasId(id)) at->second->Input(datagram.bytes);
}

void DatagramDoor::Write() {
    std::erase_if(m_clients, [this](const auto& entry) {
        Client& client = *entry.second;
        client.Flush();
        if (!client.hasEnded()) return false;
        m_service.OnEnded(client);
        client.SayGoodbye();
        return true;
    });
    while (const std::optional<Datagram> datagram = m_leaving.Take()) SendNow(datagram->remote, datagram->bytes);
}

void DatagramDoor::Send(const Endpoint& remote, std::string_view bytes) {
    if (m_options.quality.isPerfect()) return SendNow(remote, bytes);
    m_leaving.PutDatagram({remote, std::string(bytes)}, m_options.quality, m_random);
}

void DatagramDoor::SendNow(const Endpoint& remote, std::string_view bytes) {
    try {
        m_port->Send(remote, bytes);
    } catch (const Error& error) {
        Debug::LogFormat("Stand-in: A datagram couldn't be sent. {0}", error.what());
    }
}

}  // namespace hc::standin
