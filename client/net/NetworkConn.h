// One connection to one server. It turns messages into packets and back. Received packets are decoded on the socket's
// thread, or on the session thread if the connection uses datagrams. Message handlers and listeners are only called on
// the main thread: in Update(), and listeners also when a request is sent. Requests are sent from the main thread, too;
// only heartbeats and the handshake are sent from other threads.
//
// Hold a connection by shared_ptr, since the handler of a message that it receives may drop it.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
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

    // Uses datagrams if a session manager is passed in `datagrams`, otherwise a stream. Owns neither handler nor
    // manager.
    NetworkConn(MsgHandler& handler, std::string name, NetworkConnType type,
                KcpLink::SessionManager* datagrams = nullptr);
    ~NetworkConn() override;
    NetworkConn(const NetworkConn&) = delete;
    NetworkConn& operator=(const NetworkConn&) = delete;

    virtual void Connect(const std::string& ip, uint16_t port, uint64_t convId = 0);
    // Closes the connection for good. To connect again, create a new NetworkConn.
    virtual void Close();
    // Ends the connection, and reports it to the listeners as disconnected. Any thread may call this.
    void HangUp();
    // Call this once a frame. Passes received packets to their handlers, and then the latest event to the listeners.
    virtual void Update(float seconds);

    // Returns false if sending has failed. True doesn't mean that the packet will arrive: a TCP socket that isn't
    // connected discards it.
    virtual bool SendPack(const PackPtr& pack);
    // Sends a request. `isEncrypted` obfuscates the body, but only for platform and game servers.
    template <class T>
    bool SendPack(uint32_t type, const T& content, msg::MsgID id, bool isEncrypted) {
        return SendRequest({.msgID = id, .msgType = type, .buffer = Encode(content)}, isEncrypted);
    }
    // Sends a message without obfuscating it. It isn't sent again after a reconnection.
    template <class T>
    bool SendPackWithOutEncrypt(uint32_t type, const T& content, msg::MsgID id) {
        return SendPack(SerializeToPack(type, content, id));
    }
    template <class T>
    PackPtr SerializeToPack(uint32_t type, const T& content, msg::MsgID id) {
        return MakePack(type, id, Encode(content), m_type());
    }
    PackPtr MakePack(uint32_t type, msg::MsgID id, std::string body, NetworkConnType serverType);
    // Sends a request whose body a script has serialised. The body is never obfuscated.
    bool SendMsgFromLua(msg::MsgID id, std::string_view body);
    bool ResendPack(const hc::ResendPack& request) override;
    // Any thread may call this.
    void SendHeartbeat();
    // Returns the latest request that still awaits its response. Returns nullopt for datagram connections, which
    // don't store their requests.
    std::optional<hc::ResendPack> TryGetUnhandledMsg() const;

    bool CanSend() const;
    bool IsConnecting() const;
    // Returns whether to reconnect because this device has changed to another network. That is only certain when a
    // second has passed. Call this once a frame, on the main thread.
    // - A connection that has lost its address is dead.
    // - A match needs the network on which it has begun, because its server knows the client by its address there.
    // - In the hall, the connection may survive, and a reconnection would take the player out of his room. So the only
    //   reason is a silent platform, and not even that if the platform has responded some seconds after the change, or
    //   if the device is back on the connection's first network.
    bool IsStranded();
    // Returns true once for each further 10 KB that have arrived within five seconds. While much data arrives, the
    // server isn't silent, even if its next response is late. But once this has lasted a minute, returns false, because
    // every wait must end. Call this once a frame, on the main thread.
    bool HasReceivedMuch();
    // Call this after a reconnection. Resends the requests without a response, unless they must not be sent twice.
    void FlushResent();

    void AddEventListener(Listener& listener);
    void RemoveEventListener(Listener& listener);
    void NotifyAllListener(NetworkEvent event) override;
    // Sets the event for the listeners, which receive only the last one of each frame. Any thread may call this.
    void SetEventState(NetworkEvent event, std::string_view reason);

    const std::string& name() const override { return m_strName; }
    NetworkConnType m_type() const { return _type; }
    bool m_isUDP() const { return _isUDP; }
    MsgHandler& m_handler() const { return _handler; }
    const std::string& ip() const { return m_ip; }
    uint16_t port() const { return m_port; }
    NetworkEvent networkEventState() const { return _networkEventState; }

    BodyCipher cipher;
    // The gateway's answer to the handshake, as an ErrorID. After any answer, the server may let the player in.
    uint32_t handshakeResult = 0;

    // Called by the socket.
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
    void LogUnhandled(const Pack& pack);

    MsgHandler& _handler;
    NetworkProfiler& m_profiler;
    const std::string m_strName;
    const NetworkConnType _type;
    const bool _isUDP;
    std::string m_ip;
    uint16_t m_port = 0;

    mutable std::mutex m_socketLock;
    std::shared_ptr<IClientSocket> m_ClientSocket;  // nullptr after Close()

    std::mutex _snLockObj;
    uint32_t m_msgSN = 0;  // sequence number of the next request

    PackPtr curPack;  // packet of which only a part has arrived, or nullptr
    std::atomic<size_t> m_receivedBytes = 0;
    double m_countingSince = 0;  // when m_receivedBytes was last set to 0, in Clock::Seconds()
    double m_flowingSince = 0;   // when less than MUCH_DATA last arrived within LONGEST_COUNT, in Clock::Seconds()
    // Networks, as IClientSocket::Route() returns them; empty before the connection is open.
    std::string m_firstNetwork;  // the one on which the connection began
    std::string m_matchNetwork;  // the one on which the match began; outside a match, the current one
    std::string m_network;       // the current one
    // Both in Clock::Milliseconds().
    int64_t m_changedAt = 0;                 // when m_network last changed
    std::optional<int64_t> m_strandedSince;  // since when there has been a reason to reconnect
    std::vector<PackPtr> m_recvSwitchPacks;
    std::set<msg::MsgID> m_unhandled;  // ids that LogUnhandled() has logged
    struct Entry {
        Listener* listener;
        std::weak_ptr<const void> life;
    };
    std::vector<Entry> m_listeners;
    std::atomic<NetworkEvent> _networkEventState = NetworkEvent::none;
};

}  // namespace hc
