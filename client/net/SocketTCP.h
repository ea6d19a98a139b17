// A connection's stream socket. Each connect has a thread of its own, which looks the host up, connects, and then reads
// until the line ends; sends go out on the thread that asks for them, as far as the system takes the bytes.
//
// A stream loses what is under way when it breaks, so requests that wait for an answer are remembered: in one list for
// all stream sockets, since the next connection has to take them over.
#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "client/net/HostLookup.h"
#include "client/net/IClientSocket.h"
#include "client/net/datagram/FileHandle.h"

namespace hc {

class SocketTCP : public IClientSocket {
public:
    explicit SocketTCP(IClientSocketParent& parent) : m_Parent(parent) {}
    ~SocketTCP() override { Close(); }

    // Does nothing while it is connecting or connected.
    void Connect(const std::string& host, uint16_t port, uint64_t convId) override;
    void Close() override;
    void Update(float seconds) override;

    bool IsConnected() const override { return m_state == State::established; }
    bool IsConnecting() const override { return m_state == State::connecting; }
    // Drops the bytes while there is no line.
    void SendPack(std::string_view bytes) override;

    void OnSend(ResendPack request) override;
    void UpdateAck(const Pack& answer) override;
    void FlushResent() override;

    // The requests of all stream sockets.
    static void ClearSendPacks();
    static void RemoveCache(const ResendPack& request);
    static bool ContainsPack(const ResendPack& request);
    static std::optional<ResendPack> GetLastResendPack();

private:
    enum class State { none, connecting, established, closed };

    void Run(const HostLookup& lookup);
    bool Open(const HostLookup& lookup);
    void Transfer();
    bool Read();
    // Waits until the socket is ready for one of these, or somebody wants something. Returns what it is ready for.
    short WaitFor(short events);

    bool SendUnsent();
    void OnSendFailed(int error);
    void EndThread();

    IClientSocketParent& m_Parent;
    std::atomic<State> m_state = State::none;
    float m_connectTime = 0;  // seconds

    std::thread m_thread;
    std::atomic<bool> m_isEnding = false;
    WakeUp m_wakeUp;

    std::mutex m_sendLock;
    FileHandle m_socket;
    std::string m_unsent;  // what the system didn't take at once

    std::mutex m_recvLock;
    std::vector<PackPtr> m_recvPacks;

    static inline std::mutex s_sendPacksLock;
    static inline std::vector<ResendPack> m_sendPacks;
};

}  // namespace hc
