// One connection to one server. It turns messages into packets and back, and keeps three kinds of threads apart: what
// arrives is decoded on the socket's thread, but messages are handled and listeners called on the main thread only, in
// Update. Requests are sent from there too; only heartbeats and the handshake leave from other threads.
//
// Held by shared_ptr, since a message that it brings may end it.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/ListenerList.h"
#include "client/net/BodyCipher.h"
#include "client/net/IClientSocket.h"
#include "client/net/Pack.h"

namespace KcpLink {
class SessionManager;
}

namespace hc {

class MsgHandler;
class NetworkProfiler;

class NetworkConn : public IClientSocketParent, public std::enable_shared_from_this<NetworkConn> {
public:
    class Listener : public hc::Listener {
    public:
        virtual void OnEvent(NetworkEvent event, NetworkConn& sender) = 0;
    };

    // With a session manager it is a datagram connection, else a stream. Nothing given is owned.
    NetworkConn(MsgHandler& handler, std::string name, NetworkConnType type,
                KcpLink::SessionManager* datagrams = nullptr);
    ~NetworkConn() override;
    NetworkConn(const NetworkConn&) = delete;
    NetworkConn& operator=(const NetworkConn&) = delete;

    virtual void Connect(const std::string& ip, uint16_t port, uint64_t convId = 0);
    // For good: the next connect needs a new connection.
    virtual void Close();
    // From any thread. The main thread finds a broken connection.
    void HangUp();
    // Once a frame: hands received packets to their handlers, and then the latest event to the listeners.
    virtual void Update(float seconds);

    // False when the bytes didn't reach a socket, for whatever reason. True promises no more than that.
    virtual bool SendPack(const PackPtr& pack);
    // Asks for enciphering only have an effect towards platform and game servers.
    template <class T>
    bool SendPack(uint32_t type, const T& content, msg::MsgID id, bool isEncrypted) {
        return SendRequest({.msgID = id, .msgType = type, .buffer = Encode(content)}, isEncrypted);
    }
    // Neither enciphered nor ever sent again.
    template <class T>
    bool SendPackWithOutEncrypt(uint32_t type, const T& content, msg::MsgID id) {
        return SendPack(SerializeToPack(type, content, id));
    }
    template <class T>
    PackPtr SerializeToPack(uint32_t type, const T& content, msg::MsgID id) {
        return MakePack(type, id, Encode(content), m_type());
    }
    PackPtr MakePack(uint32_t type, msg::MsgID id, std::string body, NetworkConnType serverType);
    // A body that a script made; never enciphered.
    bool SendMsgFromLua(msg::MsgID id, std::string_view body);
    bool ResendPack(const hc::ResendPack& request) override;
    // From any thread.
    void SendHeartbeat();
    // The latest request that still waits for its answer. Datagram connections keep none.
    std::optional<hc::ResendPack> TryGetUnhandledMsg() const;

    bool CanSend() const;
    bool IsConnecting() const;
    // After a reconnection: sends again what still waits for an answer.
    void FlushResent();

    void AddEventListener(Listener& listener);
    void RemoveEventListener(Listener& listener);
    void NotifyAllListener(NetworkEvent event) override;
    // From any thread. Listeners hear only the last event of a frame.
    void SetEventState(NetworkEvent event, std::string_view reason);

    const std::string& name() const override { return m_strName; }
    NetworkConnType m_type() const { return _type; }
    bool m_isUDP() const { return _isUDP; }
    MsgHandler& m_handler() const { return _handler; }
    const std::string& ip() const { return m_ip; }
    uint16_t port() const { return m_port; }
    NetworkEvent networkEventState() const { return _networkEventState; }

    BodyCipher cipher;

    // For the socket.
    void OnConnected() override;
    void OnDisconnected() override { SetEventState(NetworkEvent::disconnected, "OnDisconnected"); }
    void OnConnectFailed() override { SetEventState(NetworkEvent::connectFail, "OnConnectFailed"); }
    std::vector<PackPtr> DecodeBuffer(std::string_view bytes) override;
    void AddRecvPacks(std::vector<PackPtr> packs) override;

private:
    std::shared_ptr<IClientSocket> socket() const;
    bool IsToGateway() const;
    bool KeepsRequests() const;
    uint32_t ServerId() const;
    uint64_t AccountId() const;

    PackPtr GenerateHeader(uint32_t type, msg::MsgID id, size_t length, NetworkConnType serverType);
    bool Send(const hc::ResendPack& request, bool isEncrypted);
    bool SendRequest(hc::ResendPack request, bool isEncrypted);
    void Encrypt(Pack& pack) const;
    void Decrypt(Pack& pack) const;
    void Open(Pack& pack);
    void UpdatePacks(float seconds);

    MsgHandler& _handler;
    NetworkProfiler& m_profiler;
    const std::string m_strName;
    const NetworkConnType _type;
    const bool _isUDP;
    std::string m_ip;
    uint16_t m_port = 0;

    mutable std::mutex m_socketLock;
    std::shared_ptr<IClientSocket> m_ClientSocket;  // none once closed

    std::mutex _snLockObj;
    uint32_t m_msgSN = 0;  // of the next packet

    PackPtr curPack;  // arrives just now
    std::vector<PackPtr> m_recvSwitchPacks;
    struct Entry {
        Listener* listener;
        std::weak_ptr<const void> life;
    };
    std::vector<Entry> m_listeners;
    std::atomic<NetworkEvent> _networkEventState = NetworkEvent::none;
};

}  // namespace hc
