#include "client/net/SocketTCP.h"

#include <netinet/tcp.h>
#include <poll.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstring>
#include <exception>
#include <utility>

#include "base/Debug.h"
#include "client/net/IPV6Helper.h"
#include "client/net/Pack.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MsgCouplingConfig.h"

namespace hc {
namespace {

constexpr float CONNECT_TIMEOUT = 2;  // seconds
constexpr size_t BUFFER_SIZE = 4096;

// Null for a request that nobody waits for.
const MsgCouplingConfig::Item* CouplingOf(msg::MsgID request) {
    const auto* table = ConfigManager::Instance().TryGetConfig<MsgCouplingConfig>();
    return table ? table->mapMsgs.Find(request) : nullptr;
}

}  // namespace

// ---- The line

void SocketTCP::Connect(const std::string& host, uint16_t port, uint64_t) {
    if (IsConnecting() || IsConnected()) return;
    m_state = State::closed;  // or an attempt that took too long might succeed just now
    EndThread();
    m_connectTime = 0;
    m_state = State::connecting;
    try {
        const IPV6Helper::Address address = IPV6Helper::getIPType(host, std::to_string(port));
        const HostLookup lookup(address.text, port, address.family);
        m_thread = std::thread([this, lookup] { Run(lookup); });
    } catch (const std::exception& exception) {
        m_state = State::none;
        m_Parent.OnConnectFailed();
        Debug::Log(exception.what());
    }
}

void SocketTCP::Close() {
    if (!m_thread.joinable()) return;
    Debug::Log("do socket close");
    m_state = State::closed;
    {
        const std::lock_guard lock(m_sendLock);
        if (m_socket && shutdown(m_socket.get(), SHUT_RDWR) != 0) {
            Debug::LogWarningFormat("Shutdown socket, {0}", std::strerror(errno));
        }
    }
    EndThread();
}

void SocketTCP::EndThread() {
    if (!m_thread.joinable()) return;
    m_isEnding = true;
    m_wakeUp.Signal();
    m_thread.join();
    m_isEnding = false;
    m_wakeUp.Clear();
    const std::lock_guard lock(m_sendLock);
    m_socket = FileHandle();
    m_unsent.clear();
}

void SocketTCP::Update(float seconds) {
    if (IsConnecting()) {
        m_connectTime += seconds;
        // The attempt itself goes on: should it succeed after all, so much the better.
        State expected = State::connecting;
        if (m_connectTime > CONNECT_TIMEOUT && m_state.compare_exchange_strong(expected, State::none)) {
            m_Parent.OnConnectFailed();
        }
    }
    // Also after the end of the line: a server's last words often tell why it hangs up.
    std::vector<PackPtr> packs;
    {
        const std::lock_guard lock(m_recvLock);
        packs.swap(m_recvPacks);
    }
    m_Parent.AddRecvPacks(std::move(packs));
}

void SocketTCP::Run(const HostLookup& lookup) {
    if (Open(lookup)) {
        State before = m_state;
        while (before != State::closed && !m_state.compare_exchange_weak(before, State::established)) {
        }
        if (before == State::closed) return;
        m_Parent.OnConnected();
        Transfer();
    } else {
        State expected = State::connecting;  // or the time was up already
        if (m_state.compare_exchange_strong(expected, State::none)) m_Parent.OnConnectFailed();
    }
}

bool SocketTCP::Open(const HostLookup& lookup) {
    while (!lookup.Wait(std::chrono::milliseconds(20))) {
        if (m_isEnding) return false;
    }
    const auto& endpoint = lookup.endpoint();
    if (!endpoint) return false;
    {
        const std::lock_guard lock(m_sendLock);
        m_socket = FileHandle(socket(endpoint->family(), SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    }
    const int on = 1;
    setsockopt(m_socket.get(), IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
    if (connect(m_socket.get(), endpoint->address(), endpoint->size()) == 0) return true;
    if (errno != EINPROGRESS) return false;
    while (!WaitFor(POLLOUT)) {
        if (m_isEnding) return false;
    }
    int error = 0;
    socklen_t size = sizeof(error);
    getsockopt(m_socket.get(), SOL_SOCKET, SO_ERROR, &error, &size);
    return error == 0;
}

short SocketTCP::WaitFor(short events) {
    pollfd waits[] = {{m_socket.get(), events, 0}, {m_wakeUp.handle(), POLLIN, 0}};
    if (poll(waits, 2, -1) <= 0) return 0;
    if (waits[1].revents && !m_isEnding) m_wakeUp.Clear();
    return waits[0].revents;
}

void SocketTCP::Transfer() {
    while (!m_isEnding && IsConnected()) {
        bool hasUnsent = false;
        {
            const std::lock_guard lock(m_sendLock);
            hasUnsent = !m_unsent.empty();
        }
        const short ready = WaitFor(hasUnsent ? POLLIN | POLLOUT : POLLIN);
        if (ready & POLLOUT) SendPack({});
        if (ready & ~POLLOUT && !Read()) return;
    }
}

// False when there is nothing more to read.
bool SocketTCP::Read() {
    std::array<char, BUFFER_SIZE> buffer;
    const ssize_t count = recv(m_socket.get(), buffer.data(), buffer.size(), 0);
    if (count > 0) {
        std::vector<PackPtr> packs = m_Parent.DecodeBuffer({buffer.data(), static_cast<size_t>(count)});
        const std::lock_guard lock(m_recvLock);
        std::move(packs.begin(), packs.end(), std::back_inserter(m_recvPacks));
        return true;
    }
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return true;
    if (count < 0) {
        // The next send or a missing heartbeat tells that the line is dead.
        Debug::LogWarningFormat("Socket Exception={0} \r\n {1}", m_Parent.name(), std::strerror(errno));
        return false;
    }
    State expected = State::established;
    if (m_state.compare_exchange_strong(expected, State::closed)) m_Parent.OnDisconnected();
    return false;
}

void SocketTCP::SendPack(std::string_view bytes) {
    if (!IsConnected()) return;
    bool isSent = true;
    int error = 0;
    {
        const std::lock_guard lock(m_sendLock);
        m_unsent += bytes;
        isSent = SendUnsent();
        error = errno;
        if (!m_unsent.empty()) m_wakeUp.Signal();
    }
    if (!isSent) OnSendFailed(error);
}

bool SocketTCP::SendUnsent() {
    while (!m_unsent.empty()) {
        const ssize_t count = send(m_socket.get(), m_unsent.data(), m_unsent.size(), MSG_NOSIGNAL);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return errno == EAGAIN;
        m_unsent.erase(0, static_cast<size_t>(count));
    }
    return true;
}

void SocketTCP::OnSendFailed(int error) {
    State expected = State::established;
    if (m_state.compare_exchange_strong(expected, State::closed)) m_Parent.OnDisconnected();
    Debug::LogWarningFormat("Socket Exception={0} \r\n {1}", m_Parent.name(), std::strerror(error));
}

// ---- Requests that wait for an answer

void SocketTCP::OnSend(ResendPack request) {
    if (!CouplingOf(request.msgID)) return;
    {
        const std::lock_guard lock(s_sendPacksLock);
        const auto isSame = [&](const ResendPack& other) { return other.msgID == request.msgID; };
        if (std::any_of(m_sendPacks.begin(), m_sendPacks.end(), isSame)) return;
        request.index = ResendPack::NextIndex();
        m_sendPacks.push_back(std::move(request));
    }
    m_Parent.NotifyAllListener(NetworkEvent::sendWaitForResponse);
}

void SocketTCP::UpdateAck(const Pack& answer) {
    const auto isAnswered = [&](const ResendPack& request) {
        const auto* coupling = CouplingOf(request.msgID);
        return coupling && std::find(coupling->responses.begin(), coupling->responses.end(), answer.MessageID) !=
                               coupling->responses.end();
    };
    {
        const std::lock_guard lock(s_sendPacksLock);
        if (std::erase_if(m_sendPacks, isAnswered) == 0 || !m_sendPacks.empty()) return;
    }
    m_Parent.NotifyAllListener(NetworkEvent::sendResponsed);
}

void SocketTCP::FlushResent() {
    std::vector<ResendPack> requests;
    {
        const std::lock_guard lock(s_sendPacksLock);
        std::erase_if(m_sendPacks, [](const ResendPack& request) {
            const auto* coupling = CouplingOf(request.msgID);
            return coupling && !coupling->resendOnReconn;
        });
        requests = m_sendPacks;
    }
    for (const ResendPack& request : requests) {
        if (!CouplingOf(request.msgID)) continue;
        Debug::LogFormat("Resend pack:{0}", request.msgID);
        m_Parent.Resend(request);
    }
}

void SocketTCP::ClearSendPacks() {
    const std::lock_guard lock(s_sendPacksLock);
    m_sendPacks.clear();
}

void SocketTCP::RemoveCache(const ResendPack& request) {
    const std::lock_guard lock(s_sendPacksLock);
    std::erase_if(m_sendPacks, [&](const ResendPack& other) { return other.index == request.index; });
}

bool SocketTCP::ContainsPack(const ResendPack& request) {
    const std::lock_guard lock(s_sendPacksLock);
    return std::any_of(m_sendPacks.begin(), m_sendPacks.end(),
                       [&](const ResendPack& other) { return other.index == request.index; });
}

std::optional<ResendPack> SocketTCP::GetLastResendPack() {
    const std::lock_guard lock(s_sendPacksLock);
    return m_sendPacks.empty() ? std::nullopt : std::optional(m_sendPacks.back());
}

}  // namespace hc
