#include "client/net/SocketTCP.h"

#include <exception>
#include <utility>

#include "base/Debug.h"
#include "client/net/AwaitedRequests.h"
#include "client/net/IPV6Helper.h"
#include "client/net/Pack.h"
#include "client/net/sockets/Network.h"

namespace hc {
namespace {

constexpr float CONNECT_TIMEOUT = 2;  // seconds
// Longest times for which the socket's thread waits for the stream in one step. While the stream connects, the end of a
// host look-up doesn't end the wait. Once it is open, data from the server does, and Update() sends queued bytes.
constexpr std::chrono::milliseconds LONGEST_WAIT_TO_CONNECT{20};
constexpr std::chrono::milliseconds LONGEST_WAIT_FOR_DATA{200};

}  // namespace

// ---- The connection

void SocketTCP::Connect(const std::string& host, uint16_t port, uint64_t) {
    if (IsConnecting() || IsConnected()) return;
    DropStream();  // otherwise an attempt that timed out might still succeed
    m_connectTime = 0;
    m_state = State::connecting;
    try {
        Network& network = Network::Current();
        const IPV6Helper::Address address = IPV6Helper::getIPType(host, std::to_string(port));
        const std::shared_ptr<Stream> line = network.Connect(address.text, port, address.family);
        {
            const std::lock_guard lock(m_streamLock);
            m_stream = line;
        }
        m_thread.Start(m_Parent.name(), network.pause(), [this, &opened = *line] { Step(opened); });
    } catch (const std::exception& exception) {
        m_state = State::none;
        m_Parent.OnConnectFailed();
        Debug::Log(exception.what());
    }
}

void SocketTCP::Close() {
    if (!stream()) return;
    Debug::Log("do socket close");
    DropStream();
}

void SocketTCP::HangUp() {
    if (const auto line = stream()) line->Shutdown();
}

void SocketTCP::DropStream() {
    m_state = State::closed;
    if (const auto line = stream()) line->Shutdown();
    m_thread.Stop();
    const std::lock_guard lock(m_streamLock);
    m_stream = nullptr;
}

std::shared_ptr<Stream> SocketTCP::stream() const {
    const std::lock_guard lock(m_streamLock);
    return m_stream;
}

void SocketTCP::Update(float seconds) {
    // The look-up of the server's name doesn't count. It may take longer than the time-out, for example if the first of
    // two name servers is down.
    if (IsConnecting() && !stream()->isLookingUp()) {
        m_connectTime += seconds;
        // Only reports the failure. The attempt continues, and may still succeed.
        if (m_connectTime > CONNECT_TIMEOUT && Change(State::connecting, State::none)) m_Parent.OnConnectFailed();
    }
    // The socket's thread may have begun to wait before these bytes were queued. Then it doesn't notice that the system
    // accepts them now.
    if (const auto line = stream(); line && line->unsent() > 0) line->Advance();
    // Passes on packets even after the stream has ended, because a server's last packets often say why it hung up.
    for (auto& packs : m_recvPacks.Switch()) m_Parent.AddRecvPacks(std::move(packs));
}

void SocketTCP::Step(Stream& line) {
    switch (line.Advance()) {
        case Stream::State::connecting:
            line.Wait(LONGEST_WAIT_TO_CONNECT);
            return;
        case Stream::State::open:
            if (Change(State::connecting, State::established) || Change(State::none, State::established)) {
                m_Parent.OnConnected();
            }
            Read(line);
            return;
        case Stream::State::refused:
            // After CONNECT_TIMEOUT, Update() has already reported the failure.
            if (Change(State::connecting, State::none)) m_Parent.OnConnectFailed();
            break;
        case Stream::State::ended:
            if (!Change(State::established, State::closed)) break;
            if (const std::string error = line.error(); !error.empty()) {
                Debug::LogWarningFormat("Socket Exception={0} \r\n {1}", m_Parent.name(), error);
            }
            m_Parent.OnDisconnected();
            break;
    }
    m_thread.Stop();
}

void SocketTCP::Read(Stream& line) {
    line.Wait(LONGEST_WAIT_FOR_DATA);
    for (std::string bytes = line.Receive(); !bytes.empty(); bytes = line.Receive()) {
        m_recvPacks.Push(m_Parent.DecodeBuffer(bytes));
    }
}

bool SocketTCP::HasAddress() const {
    const auto line = stream();
    return !line || line->hasAddress();
}

std::string SocketTCP::Route() const {
    const auto line = stream();
    return line ? line->route() : "";
}

void SocketTCP::SendPack(std::string_view bytes) {
    const auto line = stream();
    if (line && IsConnected()) line->Send(bytes);
}

// ---- Requests that wait for an answer

void SocketTCP::OnSend(ResendPack request) {
    if (AwaitedRequests::Instance().Add(std::move(request)))
        m_Parent.NotifyAllListener(NetworkEvent::sendWaitForResponse);
}

void SocketTCP::UpdateAck(const Pack& answer) {
    if (AwaitedRequests::Instance().Answer(answer.MessageID)) m_Parent.NotifyAllListener(NetworkEvent::sendResponsed);
}

void SocketTCP::FlushResent() {
    for (const ResendPack& request : AwaitedRequests::Instance().TakeOver()) {
        Debug::LogFormat("Resend pack:{0}", request.msgID);
        m_Parent.ResendPack(request);
    }
}

void SocketTCP::ClearSendPacks() {
    AwaitedRequests::Instance().Clear();
}

void SocketTCP::RemoveCache(const ResendPack& request) {
    AwaitedRequests::Instance().Remove(request);
}

bool SocketTCP::ContainsPack(const ResendPack& request) {
    return AwaitedRequests::Instance().Contains(request);
}

std::optional<ResendPack> SocketTCP::GetLastResendPack() {
    return AwaitedRequests::Instance().last();
}

}  // namespace hc
