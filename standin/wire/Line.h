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

// An account in one area of the server list. It travels as decimal text.
using PlayerId = uint64_t;

// As the field `result` of an answer carries it.
constexpr uint32_t Code(msg::ErrorID error) {
    return static_cast<uint32_t>(error);
}

// Whoever stands behind a door.
class Service {
public:
    virtual ~Service() = default;

    // The body is in the clear. May throw: the packet is then dropped with a warning.
    virtual void OnPack(Line& line, const Pack& pack) = 0;
    // The last that is heard of a line.
    virtual void OnEnded(Line& line) {}

    // Sees every packet first, and keeps it from the service by answering true.
    std::function<bool(Line& line, const Pack& pack)> intercept;
    // How what it says reaches its next line.
    FaultOptions contrary;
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
    // All that a service says leaves through here.
    void SendBody(msg::MsgID id, std::string body);
    std::string PacketBytes(msg::MsgID id, std::string body) const;
    virtual void SendBytes(std::string_view bytes) = 0;

    // What was sent still leaves, and nothing more is heard.
    void HangUp() { m_isEnding = true; }
    bool isEnding() const { return m_isEnding && (!m_post || m_post->empty()); }

    // Bytes that have arrived wait here, and reach the service packet by packet. What waits in the post is sent, too.
    void Take(std::string_view bytes) { m_unread += bytes; }
    bool hasUnread() const { return !m_unread.empty(); }
    void ServeNext(Service& service);

    // By a whole packet; before the first of them since the line stands.
    Clock::Duration lastHeard() const { return m_lastHeard; }
    bool hasSpoken() const { return m_hasSpoken; }

    BodyCipher cipher;
    bool enciphers = false;  // what it sends; what it receives says so itself

    // What the client said in its handshake, and whether he has proved it since.
    PlayerId player = 0;
    uint32_t server = 0;
    bool isLetIn = false;
    int attempts = 0;  // to log in

private:
    void SendDueLetters();
    void Deliver(Pack& pack, Service& service);
    bool IsFromStranger(const Pack& pack) const;

    const Kind m_kind;
    std::string m_unread;
    PackPtr m_arriving;
    const Pack* m_request = nullptr;  // that is being served
    std::optional<FaultInjector> m_post;
    Clock::Duration m_lastHeard = Clock::Now();
    bool m_hasSpoken = false;
    bool m_isEnding = false;
};

}  // namespace hc::standin
