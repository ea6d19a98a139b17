// A stand-in server that a client reaches over datagrams. The way between them can be made as bad as one likes.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "client/net/datagram/DgramSocket.h"
#include "client/net/datagram/RcpEx.h"
#include "client/net/datagram/SwitchQueue.h"
#include "standin/Server.h"

namespace hc {

class DatagramServer : public Server {
public:
    // What becomes of a datagram on its way, in either direction: what arrives in its place. Called on the server's
    // thread.
    using Way = std::function<std::vector<std::string>(const std::string& datagram, bool isToClient)>;

    explicit DatagramServer(Answer answer, Way way = {});
    ~DatagramServer() override;

    uint16_t port() const override { return m_socket.port(); }
    void SendBytes(const std::string& bytes) override { m_unsent.Push(bytes); }
    // Ends the conversation.
    void SayGoodbye() { m_isLeaving = true; }

private:
    struct Datagram {
        KcpLink::Endpoint remote;
        std::string bytes;
    };

    void Run();
    void Take(const Datagram& datagram);
    void Begin(const KcpLink::Endpoint& client, uint64_t convId);
    void Deliver();
    void SendDatagram(const std::string& datagram);
    std::vector<std::string> OnTheWay(const std::string& datagram, bool isToClient) const;

    PackPtr NewPack() const override { return std::make_shared<PackUDP>(); }
    PackPtr NewPack(msg::MsgID id, uint32_t length) const override { return std::make_shared<PackUDP>(0, id, length); }

    Way m_way;
    KcpLink::SwitchQueue<Datagram> m_received;
    KcpLink::SwitchQueue<std::string> m_unsent;
    KcpLink::DgramSocket m_socket;

    // The client that talks to us now.
    KcpLink::Endpoint m_client;
    uint64_t m_convId = 0;
    std::unique_ptr<KcpLink::RcpEx> m_rcp;
    bool m_isOpen = false;  // its opening message has come

    std::atomic<bool> m_isLeaving = false;
    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;
};

}  // namespace hc
