// The client's three connections, and the dispatchers of what arrives on them. NetworkManager alone opens and closes
// the connections; any room may send through them, and register for the messages that it cares for:
//
//     m_onAnswer = Links::Instance().platHandler.RegisterHandler(msg::MsgID::SignRespID, [this](const PackPtr& pack) {
//         Show(pack->Deserialize<msg::SignResp>());
//     });
//     Links::Instance().SendToPlatform(msg::MsgID::SignReqID, request);
//
// Dispatchers outlive connections, so what is registered stays through a reconnection. Main thread only.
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

    // None while closed.
    std::shared_ptr<NetworkConn> m_loginConn;
    std::shared_ptr<NetworkConn> m_platConn;
    std::shared_ptr<NetworkConn> m_gameConn;

    // The usual way to ask the platform: enciphered, and kept until it is answered when the table says so. False
    // without a connection.
    template <class T>
    bool SendToPlatform(msg::MsgID id, const T& message) {
        const std::shared_ptr<NetworkConn> conn = m_platConn;
        return conn && conn->SendPack(0, message, id, true);
    }

    // For whoever watches. What a connection sends by itself, heartbeats and the handshake, is not told.
    Event<msg::MsgID> onSent, onReceived;

    // What connections over datagrams are made with. Its thread runs from the first call until EndSessions().
    KcpLink::SessionManager& sessions();
    void EndSessions() { m_sessionThread.Stop(); }

    // Enciphers until a server hands out another key: a setting that the installation shares with its servers.
    uint32_t defaultKey = 0;

private:
    std::unique_ptr<KcpLink::SessionManager> m_sessions;
    StepThread m_sessionThread;
};

}  // namespace hc
