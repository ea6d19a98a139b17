// The seam between a connection, which knows packets and messages, and what carries its bytes: a stream or datagrams.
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

// The connection, as its socket sees it.
class IClientSocketParent {
public:
    virtual ~IClientSocketParent() = default;
    virtual const std::string& name() const = 0;

    // From any thread.
    virtual void OnConnected() = 0;
    virtual void OnDisconnected() = 0;
    virtual void OnConnectFailed() = 0;
    // Always from the same thread: packets may go over several reads.
    virtual std::vector<PackPtr> DecodeBuffer(std::string_view bytes) = 0;

    // From the main thread.
    virtual void AddRecvPacks(std::vector<PackPtr> packs) = 0;
    virtual void NotifyAllListener(NetworkEvent event) = 0;
    virtual bool ResendPack(const hc::ResendPack& request) = 0;
};

class IClientSocket {
public:
    virtual ~IClientSocket() = default;

    // The conversation id matters to datagrams only.
    virtual void Connect(const std::string& host, uint16_t port, uint64_t convId) = 0;
    virtual void Close() = 0;
    // Hands over what was received, and notices when time is up.
    virtual void Update(float seconds) = 0;

    // From any thread.
    virtual void HangUp() {}  // datagrams need no more than silence
    virtual bool IsConnected() const = 0;
    virtual bool IsConnecting() const = 0;
    virtual void SendPack(std::string_view bytes) = 0;

    // Requests that wait for an answer, for a socket that loses them together with its connection.
    virtual void OnSend(ResendPack request) {}
    virtual void UpdateAck(const Pack& answer) {}
    virtual void FlushResent() {}
};

}  // namespace hc
