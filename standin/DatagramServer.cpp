#include "standin/DatagramServer.h"

#include <chrono>

#include "base/LittleEndian.h"
#include "client/net/datagram/Ticks.h"

namespace hc {
namespace {

// Clients leave the low half of a conversation's id to the server.
constexpr uint64_t CLIENT_NUMBER = 7;

}  // namespace

DatagramServer::DatagramServer(Answer answer, Way way)
    : Server(std::move(answer))
    , m_way(std::move(way))
    , m_socket([this](const KcpLink::Endpoint& remote, std::string_view bytes) {
        m_received.Push({remote, std::string(bytes)});
    })
    , m_thread([this] { Run(); }) {}

DatagramServer::~DatagramServer() {
    m_isEnding = true;
    m_thread.join();
    m_socket.Close();
}

void DatagramServer::Run() {
    while (!m_isEnding) {
        for (const Datagram& datagram : m_received.Switch()) {
            for (const std::string& bytes : OnTheWay(datagram.bytes, false)) Take({datagram.remote, bytes});
        }
        if (m_rcp) {
            Deliver();
            for (const std::string& bytes : m_unsent.Switch()) m_rcp->Send(bytes);
            m_rcp->Update(KcpLink::Utils::TickSinceStartup32());
            if (m_isLeaving.exchange(false)) {
                std::string goodbye;
                AppendLittleEndian(goodbye, m_convId);
                m_socket.Send(m_client, goodbye + "..");
                m_rcp = nullptr;
            }
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
}

void DatagramServer::Take(const Datagram& datagram) {
    if (datagram.bytes.size() < KcpLink::ReliableDefines::CONVERSATION_SIZE) return;
    const auto convId = ReadLittleEndian<uint64_t>(datagram.bytes);
    if (!m_rcp || m_client != datagram.remote) Begin(datagram.remote, convId | CLIENT_NUMBER);
    m_rcp->Input(datagram.bytes);
}

void DatagramServer::Begin(const KcpLink::Endpoint& client, uint64_t convId) {
    m_client = client;
    m_convId = convId;
    m_isOpen = false;
    m_rcp =
        std::make_unique<KcpLink::RcpEx>(convId, KcpLink::ReliableDefines::IPV4_SIZES,
                                         [this](std::string_view datagram) { SendDatagram(std::string(datagram)); });
    ForgetClient();
}

void DatagramServer::Deliver() {
    while (const std::optional<std::string> bytes = m_rcp->Recv()) {
        if (std::exchange(m_isOpen, true)) {
            Receive(*bytes);
        } else {
            m_rcp->Send("welcome");
        }
    }
}

void DatagramServer::SendDatagram(const std::string& datagram) {
    for (const std::string& bytes : OnTheWay(datagram, true)) m_socket.Send(m_client, bytes);
}

std::vector<std::string> DatagramServer::OnTheWay(const std::string& datagram, bool isToClient) const {
    return m_way ? m_way(datagram, isToClient) : std::vector{datagram};
}

}  // namespace hc
