// A connection's stream socket. Each Connect() starts a thread, which completes the connect and then reads until the
// stream ends. SendPack() sends on the caller's thread. Bytes that the system doesn't accept yet are queued, and the
// socket's thread sends them later.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/StepThread.h"
#include "client/net/IClientSocket.h"
#include "client/net/datagram/SwitchQueue.h"

namespace hc {

class Stream;

class SocketTCP : public IClientSocket {
public:
    explicit SocketTCP(IClientSocketParent& parent) : m_Parent(parent) {}
    ~SocketTCP() override { Close(); }

    // Does nothing if the socket is already connecting or connected.
    void Connect(const std::string& host, uint16_t port, uint64_t convId) override;
    void Close() override;
    void Update(float seconds) override;

    void HangUp() override;
    bool IsConnected() const override { return m_state == State::established; }
    bool IsConnecting() const override { return m_state == State::connecting; }
    bool HasAddress() const override;
    std::string Route() const override;
    // Discards the bytes if the socket isn't connected.
    void SendPack(std::string_view bytes) override;

    void OnSend(ResendPack request) override;
    void UpdateAck(const Pack& answer) override;
    void FlushResent() override;

    // These functions access AwaitedRequests, which all stream sockets share.
    static void ClearSendPacks();
    static void RemoveCache(const ResendPack& request);
    static bool ContainsPack(const ResendPack& request);
    static std::optional<ResendPack> GetLastResendPack();

private:
    enum class State { none, connecting, established, closed };

    std::shared_ptr<Stream> stream() const;
    void DropStream();
    bool Change(State from, State to) { return m_state.compare_exchange_strong(from, to); }

    // Called on the socket's thread.
    void Step(Stream& line);
    void Read(Stream& line);

    IClientSocketParent& m_Parent;
    std::atomic<State> m_state = State::none;
    float m_connectTime = 0;  // seconds since the server's address was known, while connecting

    mutable std::mutex m_streamLock;
    std::shared_ptr<Stream> m_stream;
    KcpLink::SwitchQueue<std::vector<PackPtr>> m_recvPacks;
    StepThread m_thread;
};

}  // namespace hc
