// The interfaces between a connection, which handles packets and messages, and its socket, which carries the bytes over
// a stream or datagrams.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "client/net/ResendPack.h"

namespace hc {

class Pack;
using PackPtr = std::shared_ptr<Pack>;

enum class NetworkConnType { eLoginServer, ePlatformServer, eGameServer, eVirtualServer };
HC_ENUM_NAMES(NetworkConnType, eLoginServer, ePlatformServer, eGameServer, eVirtualServer)

enum class NetworkEvent { none, connected, connectFail, disconnected, sendWaitForResponse, sendResponsed };
HC_ENUM_NAMES(NetworkEvent, none, connected, connectFail, disconnected, sendWaitForResponse, sendResponsed)

// A connection, as seen by its socket, which calls these functions.
class IClientSocketParent {
public:
    virtual ~IClientSocketParent() = default;
    virtual const std::string& name() const = 0;

    // Called from any thread.
    virtual void OnConnected() = 0;
    virtual void OnDisconnected() = 0;
    virtual void OnConnectFailed() = 0;
    // Always called from the same thread, since a packet may be spread over several reads.
    virtual std::vector<PackPtr> DecodeBuffer(std::string_view bytes) = 0;

    // Called from the main thread.
    virtual void AddRecvPacks(std::vector<PackPtr> packs) = 0;
    virtual void NotifyAllListener(NetworkEvent event) = 0;
    virtual bool ResendPack(const hc::ResendPack& request) = 0;
};

class IClientSocket {
public:
    virtual ~IClientSocket() = default;

    // `convId` is the conversation id of a datagram session. Streams ignore it.
    virtual void Connect(const std::string& host, uint16_t port, uint64_t convId) = 0;
    virtual void Close() = 0;
    // Call this once a frame. Passes received packets to the connection. Stream sockets also report a connect that
    // takes too long; datagram sockets have no time-out.
    virtual void Update(float seconds) = 0;

    // Any thread may call these functions.
    virtual void HangUp() {}  // only streams need this; a datagram socket can just stop sending
    virtual bool IsConnected() const = 0;
    virtual bool IsConnecting() const = 0;
    // See Stream::hasAddress() and Stream::route(). Only streams override these functions.
    virtual bool HasAddress() const { return true; }
    virtual std::string Route() const { return {}; }
    virtual void SendPack(std::string_view bytes) = 0;

    // These functions resend requests after a reconnection, because a stream that breaks loses data in transit. Only
    // stream sockets implement them. OnSend() stores a request until its response arrives. UpdateAck() removes the
    // requests that `answer` answers. FlushResent() sends the remaining ones again, unless they must not be sent twice.
    virtual void OnSend(ResendPack request) {}
    virtual void UpdateAck(const Pack& answer) {}
    virtual void FlushResent() {}
};

}  // namespace hc
