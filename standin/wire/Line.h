// A server's side of one client's connection: parses bytes into packets, and serialises messages. The Door that
// accepted the client sends and receives the bytes, and owns the line.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "base/Clock.h"
#include "client/net/BodyCipher.h"
#include "client/net/Pack.h"
#include "schema/ids/ErrorID.h"
#include "standin/wire/FaultInjector.h"

namespace hc::standin {

class Line;

// Identifies an account in one area of the server list. Messages contain it as decimal text.
using PlayerId = uint64_t;

// Converts an error to the type of a response's field `result`.
constexpr uint32_t Code(msg::ErrorID error) {
    return static_cast<uint32_t>(error);
}

// A server that clients reach through a Door.
class Service {
public:
    virtual ~Service() = default;

    // Handles a packet, whose body isn't obfuscated any more. May throw: the packet is then dropped with a warning.
    virtual void OnPack(Line& line, const Pack& pack) = 0;
    // Called when a connection has ended, before `line` is destroyed.
    virtual void OnEnded(Line& line) {}

    // Receives every packet first. If it returns true, the service doesn't get the packet.
    std::function<bool(Line& line, const Pack& pack)> intercept;
    // Faults to inject into the messages that the service sends. Each connection gets a different seed.
    FaultOptions faults;
};

class Line {
public:
    enum class Kind { stream, datagrams };

    explicit Line(Kind kind) : m_kind(kind) {}
    virtual ~Line() = default;
    Line(const Line&) = delete;
    Line& operator=(const Line&) = delete;

    template <class T>
    void Send(msg::MsgID id, const T& message) {
        SendBody(id, Encode(message));
    }
    // Sends a message that is serialised already. All messages of a service pass through this function.
    void SendBody(msg::MsgID id, std::string body);
    std::string PacketBytes(msg::MsgID id, std::string body) const;
    virtual void SendBytes(std::string_view bytes) = 0;

    // Closes the connection as soon as all data has been sent. Packets that still arrive are ignored.
    void HangUp() { m_isEnding = true; }
    bool isEnding() const { return m_isEnding && (!m_faultInjector || m_faultInjector->empty()); }

    // Adds bytes that have arrived.
    void Take(std::string_view bytes) { m_unread += bytes; }
    bool hasUnread() const { return !m_unread.empty(); }
    // Passes the next packet to the service, if it is complete. Also sends messages that fault injection has delayed.
    void ServeNext(Service& service);

    // Returns when the last complete packet arrived; before the first one, when the line was opened.
    Clock::Duration lastHeard() const { return m_lastHeard; }
    bool hasSpoken() const { return m_hasSpoken; }

    BodyCipher cipher;
    bool enciphers = false;  // whether sent messages are obfuscated; received packets have a flag for that

    // The account and the server that the client named in its handshake.
    PlayerId player = 0;
    uint32_t server = 0;
    bool isAuthenticated = false;  // the client has sent a valid session
    int attempts = 0;              // number of logins tried

private:
    void SendDelayedMessages();
    void Deliver(Pack& pack, Service& service);
    bool HasWrongPlayerId(const Pack& pack) const;

    const Kind m_kind;
    std::string m_unread;
    PackPtr m_arriving;
    const Pack* m_request = nullptr;  // the packet that is being handled
    std::optional<FaultInjector> m_faultInjector;
    Clock::Duration m_lastHeard = Clock::Now();
    bool m_hasSpoken = false;
    bool m_isEnding = false;
};

}  // namespace hc::standin
