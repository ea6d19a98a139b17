// The client's three connections, each with a dispatcher for the messages that arrive on it. Only NetworkManager opens
// and closes the connections. Any module may send through them, and register handlers for messages:
//
//     m_onAnswer = Links::Instance().platHandler.RegisterHandler(msg::MsgID::SignRespID, [this](const PackPtr& pack) {
//         Show(pack->Deserialize<msg::SignResp>());
//     });
//     Links::Instance().SendToPlatform(msg::MsgID::SignReqID, request);
//
// Dispatchers outlive connections, so handlers stay registered through a reconnection. Main thread only.
#pragma once

#include <memory>

#include "base/Singleton.h"
#include "base/StepThread.h"
#include "client/net/MsgHandler.h"
#include "client/net/NetworkConn.h"

namespace hc {

class Links : public Singleton<Links> {
public:
    Links();
    ~Links();

    MsgHandler loginHandler{"ls"};
    MsgHandler platHandler{"ps"};
    MsgHandler gameHandler{"gs"};

    // Each connection is nullptr while it is closed.
    std::shared_ptr<NetworkConn> m_loginConn;
    std::shared_ptr<NetworkConn> m_platConn;
    std::shared_ptr<NetworkConn> m_gameConn;

    // Sends a message to the platform, with the body obfuscated. If the message awaits a response, it is kept until
    // then, and may be sent again after a reconnection. Returns false if it can't be sent, for example without a
    // connection.
    template <class T>
    bool SendToPlatform(msg::MsgID id, const T& message) {
        const std::shared_ptr<NetworkConn> conn = m_platConn;
        return conn && conn->SendPack(0, message, id, true);
    }

    // For observers, such as tests. onSent isn't raised for heartbeats and the handshake, which connections send by
    // themselves.
    Event<msg::MsgID> onSent, onReceived;

    // Returns the session manager, which datagram connections need. Its thread runs from the first call until
    // EndSessions().
    KcpLink::SessionManager& sessions();
    void EndSessions();

    // The key with which the client decodes the login server's obfuscated responses. The login server must have the
    // same setting. For the other connections, the servers hand out keys.
    uint32_t defaultKey = 0;

private:
    std::unique_ptr<KcpLink::SessionManager> m_sessions;
    StepThread m_sessionThread;
};

}  // namespace hc
