// What all stand-in servers have in common: they read a client's packets, hand them to a function that answers, and
// write packets of their own. They serve one client at a time.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "client/net/BodyCipher.h"
#include "client/net/Pack.h"

namespace hc {

class Server {
public:
    // Called on the server's thread for each packet, whose body is in the clear.
    using Answer = std::function<void(Server& server, const Pack& pack)>;

    explicit Server(Answer answer) : m_answer(std::move(answer)) {}
    virtual ~Server() = default;

    virtual uint16_t port() const = 0;

    // From any thread, once there is a client.
    template <class T>
    void Send(msg::MsgID id, const T& message, bool isEncrypted = false) {
        SendBytes(PacketBytes(id, Encode(message), isEncrypted));
    }
    virtual void SendBytes(const std::string& bytes) = 0;
    std::string PacketBytes(msg::MsgID id, std::string body, bool isEncrypted) const;

    BodyCipher cipher;

protected:
    void Receive(std::string_view bytes);
    // Another client may begin in the middle of what the last one left.
    void ForgetClient() { m_pack = nullptr; }

private:
    virtual PackPtr NewPack() const = 0;
    virtual PackPtr NewPack(msg::MsgID id, uint32_t length) const = 0;

    Answer m_answer;
    PackPtr m_pack;  // arrives just now
};

// Lets every client through the gateway, and returns its heartbeats with this machine's time.
void AnswerAsGateway(Server& server, const Pack& pack);

}  // namespace hc
