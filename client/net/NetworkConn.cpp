#include "client/net/NetworkConn.h"

#include <algorithm>
#include <exception>
#include <utility>

#include "base/Clock.h"
#include "base/Crc16.h"
#include "base/Debug.h"
#include "base/Errors.h"
#include "base/LittleEndian.h"
#include "base/ParseNumber.h"
#include "client/common/ClientStatus.h"
#include "client/net/Links.h"
#include "client/net/MsgHandler.h"
#include "client/net/NetworkProfiler.h"
#include "client/net/ReliableUDP.h"
#include "client/net/SocketTCP.h"
#include "schema/msg/Connection.h"

namespace hc {
namespace {

constexpr size_t MUCH_DATA = 10 * 1024;  // bytes
constexpr double LONGEST_COUNT = 5;      // seconds within which MUCH_DATA must arrive to count; chat is slower
constexpr double LONGEST_FLOW = 60;      // seconds after which even much data no longer restarts time-outs
constexpr int64_t SHORTEST_MOVE = 1000;  // ms; the address may come back, for example when it is renewed
// An account of two years has 240 KB. A much longer packet probably has a wrong length in its header. Then all later
// packets look like its body, and the server is as good as silent.
constexpr uint32_t LONGEST_PACKET = 1024 * 1024;  // bytes
// Message ids have 16 bits. If a header has a larger one, its numbers are probably wrong. They aren't logged then,
// because they may be bytes of a body, such as a login session.
constexpr auto NO_ID = msg::MsgID(1 << 16);
constexpr std::string_view CAUSES_OF_NO_ID =
    "Perhaps the packet's numbers aren't little-endian, or the packet before it has a wrong length or no checksum.";

// Returns whether an awaited response may have to wait behind this packet. Live turns don't count: they arrive all the
// time during a match, also after a response was lost.
bool CountsAsData(const Pack& pack) {
    return pack.Length <= LONGEST_PACKET && pack.MessageID != msg::MsgID::PlayFrameID;
}

// Returns what has arrived of an incomplete packet. This shows the author of a server what is wrong with his packets.
std::string ArrivedPart(const Pack& pack) {
    const size_t header = pack.HeaderBuffer.GetByteBuffer().size();
    if (!pack.HeaderBuffer.IsFull()) {
        return Format("Only {0} of its header's {1} bytes have arrived.", header, PackTCP::HeaderLength);
    }
    if (pack.MessageID >= NO_ID) return Format("Its header has a message id above 65535. {0}", CAUSES_OF_NO_ID);
    return Format(
        "Its header announces {0} with {1} bytes between header and checksum. {2} of them and {3} of the checksum have "
        "arrived.",
        pack.MessageID, pack.Length, pack.BodyBuffer.GetByteBuffer().size(), pack.EndBuffer.GetByteBuffer().size());
}

}  // namespace

NetworkConn::NetworkConn(MsgHandler& handler, std::string name, NetworkConnType type,
                         KcpLink::SessionManager* datagrams)
    : _handler(handler)
    , m_profiler(NetworkProfiler::Instance())
    , m_strName(std::move(name))
    , _type(type)
    , _isUDP(datagrams != nullptr) {
    Debug::LogFormat("IsUDP:{0} This Conn Name:{1}", _isUDP, m_strName);
    cipher.setSecretKey(Links::Instance().defaultKey);
    if (datagrams) {
        m_ClientSocket = std::make_shared<ReliableUDP>(*this, *datagrams);
    } else {
        m_ClientSocket = std::make_shared<SocketTCP>(*this);
    }
}

NetworkConn::~NetworkConn() {
    NetworkConn::Close();
}

std::shared_ptr<IClientSocket> NetworkConn::socket() const {
    const std::lock_guard lock(m_socketLock);
    return m_ClientSocket;
}

void NetworkConn::Connect(const std::string& ip, uint16_t port, uint64_t convId) {
    const auto link = socket();
    if (!link) return;
    if (link->IsConnected()) {
        Debug::LogFormat("server: {0} already connected.", ip);
        return;
    }
    Debug::LogFormat("CLIENT: begin to connect to server: {0}", ip);
    m_ip = ip;
    m_port = port;
    link->Connect(ip, port, convId);
}

void NetworkConn::Close() {
    std::shared_ptr<IClientSocket> link;
    {
        const std::lock_guard lock(m_socketLock);
        link = std::exchange(m_ClientSocket, nullptr);
    }
    if (!link) return;
    Debug::LogFormat("Close conn:{0}", m_strName);
    link->Close();
    // Until here, the socket's thread may fill the packet. The thread for datagrams may do so even now.
    if (!_isUDP && curPack) {
        Debug::LogWarningFormat("{0}: a packet was incomplete. {1}", m_strName, ArrivedPart(*curPack));
    }
}

void NetworkConn::HangUp() {
    if (const auto link = socket()) link->HangUp();
    SetEventState(NetworkEvent::disconnected, "HangUp");
}

bool NetworkConn::CanSend() const {
    const auto link = socket();
    return link && link->IsConnected();
}

bool NetworkConn::IsConnecting() const {
    const auto link = socket();
    return link && link->IsConnecting();
}

bool NetworkConn::IsStranded() {
    const auto link = socket();
    const std::string network = link ? link->Route() : "";
    if (network.empty()) {
        m_strandedSince.reset();
        return false;
    }
    const int64_t now = Clock::Milliseconds();
    if (network != std::exchange(m_network, network)) m_changedAt = now;
    if (!m_profiler.isInMatch()) m_matchNetwork = network;
    const bool hasSurvived = network == m_firstNetwork || m_profiler.HasPlatAnsweredSince(m_changedAt);
    const bool isSuspect = network != m_matchNetwork || (!hasSurvived && m_profiler.isPlatSilent());
    if (!isSuspect && link->HasAddress()) {
        m_strandedSince.reset();
        return false;
    }
    if (!m_strandedSince) m_strandedSince = now;
    return now - *m_strandedSince >= SHORTEST_MOVE;
}

bool NetworkConn::HasReceivedMuch() {
    const double now = Clock::Seconds();
    const bool isMuch = m_receivedBytes >= MUCH_DATA;
    const bool isSlow = now - m_countingSince > LONGEST_COUNT;  // or the game was in the background
    if (!isMuch && !isSlow) return false;
    m_receivedBytes = 0;
    m_countingSince = now;
    if (isSlow) m_flowingSince = now;
    return !isSlow && now - m_flowingSince < LONGEST_FLOW;
}

// Returns whether the server is behind a gateway, as platform and game servers are.
bool NetworkConn::IsToGateway() const {
    return _type == NetworkConnType::ePlatformServer || _type == NetworkConnType::eGameServer;
}

// Returns whether requests are stored, to be sent again after a reconnection. Requests to a game server aren't stored,
// because they would arrive too late.
bool NetworkConn::KeepsRequests() const {
    return _type == NetworkConnType::eLoginServer || _type == NetworkConnType::ePlatformServer;
}

uint32_t NetworkConn::ServerId() const {
    const ClientStatus& status = ClientStatus::Instance();
    return _type == NetworkConnType::eGameServer ? status.gameServerId : status.platformServerId;
}

uint64_t NetworkConn::AccountId() const {
    const std::string text = ClientStatus::Instance().accountId.get();
    const auto id = ParseNumber<uint64_t>(text);
    if (!id) Debug::LogWarningFormat("MainPlayer TryParse Error : {0}", text);
    return id.value_or(0);
}

// ---- Sending

// A heartbeat doesn't increment the sequence number, so the numbers of the requests have no gaps.
PackPtr NetworkConn::GenerateHeader(uint32_t type, msg::MsgID id, size_t length, NetworkConnType serverType) {
    const bool takesNumber = id != msg::MsgID::HeartbeatID && serverType != NetworkConnType::eVirtualServer;
    uint32_t number = 0;
    {
        const std::lock_guard lock(_snLockObj);
        number = m_msgSN;
        if (takesNumber) ++m_msgSN;
        if (_isUDP) number = m_msgSN - 1;  // a heartbeat over datagrams repeats the last request's number
    }
    const auto bodyLength = static_cast<uint32_t>(length);
    if (_isUDP) return std::make_shared<PackUDP>(number, id, bodyLength);
    return std::make_shared<PackTCP>((type & 0xC000000F) | (number & 0x3FFFFFF) << 4, id, bodyLength, AccountId());
}

PackPtr NetworkConn::MakePack(uint32_t type, msg::MsgID id, std::string body, NetworkConnType serverType) {
    PackPtr pack = GenerateHeader(type, id, body.size(), serverType);
    pack->BodyBuffer.Assign(std::move(body));
    return pack;
}

// Sends the request, but doesn't store it in AwaitedRequests, which only the main thread may use. So any thread may
// call this function.
bool NetworkConn::Send(const hc::ResendPack& request, bool isEncrypted) {
    const bool isScript = request.msgType == hc::ResendPack::SCRIPT;
    PackPtr pack;
    try {
        pack = MakePack(isScript ? 0 : request.msgType, request.msgID, request.buffer,
                        isScript ? NetworkConnType::ePlatformServer : _type);
    } catch (const ArgumentError& error) {  // the message is too long for a datagram connection
        Debug::LogError(error.what());
        return false;
    }
    if (IsToGateway() && !isScript) {
        pack->Src = ServerId();
        if (isEncrypted) Encrypt(*pack);
    }
    return SendPack(pack);
}

bool NetworkConn::SendRequest(hc::ResendPack request, bool isEncrypted) {
    if (!Send(request, isEncrypted)) return false;
    Links::Instance().onSent(request.msgID);
    const auto link = socket();
    if (link && KeepsRequests()) link->OnSend(std::move(request));
    return true;
}

bool NetworkConn::SendPack(const PackPtr& pack) {
    try {
        const auto link = socket();
        if (!link) throw MissingError("The connection is closed.");
        std::string bytes = pack->Assembly();
        AppendLittleEndian(bytes, Crc16::Of(bytes));
        link->SendPack(bytes);
        return true;
    } catch (const std::exception& exception) {
        Debug::LogWarningFormat("{0} NetworkConn.SendPack, Msg:{1} Error: {2}", _type, pack->MessageID,
                                exception.what());
        return false;
    }
}

bool NetworkConn::SendMsgFromLua(msg::MsgID id, std::string_view body) {
    return SendRequest({.msgID = id, .msgType = hc::ResendPack::SCRIPT, .buffer = std::string(body)}, false);
}

void NetworkConn::SendHeartbeat() {
    Send({.msgID = msg::MsgID::HeartbeatID, .buffer = Encode(msg::Heartbeat{})}, true);
}

bool NetworkConn::ResendPack(const hc::ResendPack& request) {
    return SendRequest(request, true);
}

std::optional<ResendPack> NetworkConn::TryGetUnhandledMsg() const {
    return _isUDP ? std::nullopt : SocketTCP::GetLastResendPack();
}

void NetworkConn::FlushResent() {
    if (const auto link = socket()) link->FlushResent();
}

void NetworkConn::Encrypt(Pack& pack) const {
    std::string body = pack.BodyBuffer.GetByteBuffer();
    if (!cipher.enDecrypt(body)) return;
    pack.BodyBuffer.Assign(std::move(body));
    pack.SetEncrypted();
}

void NetworkConn::Decrypt(Pack& pack) const {
    std::string body = pack.BodyBuffer.GetByteBuffer();
    if (!pack.IsEncrypted() || !cipher.enDecrypt(body)) return;
    pack.BodyBuffer.Assign(std::move(body));
    pack.SetDecrypted();
}

// ---- Receiving

std::vector<PackPtr> NetworkConn::DecodeBuffer(std::string_view bytes) {
    std::vector<PackPtr> packs;
    while (!bytes.empty()) {
        if (!curPack && _isUDP) curPack = std::make_shared<PackUDP>();
        if (!curPack) curPack = std::make_shared<PackTCP>();
        const size_t left = bytes.size();
        const bool isComplete = curPack->FillPack(bytes);
        if (CountsAsData(*curPack)) m_receivedBytes += left - bytes.size();
        if (!isComplete) break;
        PackPtr pack = std::exchange(curPack, nullptr);
        try {
            Open(*pack);
            packs.push_back(std::move(pack));
        } catch (const std::exception& exception) {
            Debug::LogErrorFormat("Decode pack error.\n{0}", exception.what());
        }
    }
    return packs;
}

void NetworkConn::Open(Pack& pack) {
    const uint16_t crc = Crc16::Of(pack.Assembly());
    // A packet with a wrong CRC is still delivered. Parsing its body will show whether it is usable.
    if (crc != pack.CrcValue) Debug::LogErrorFormat("CRC验证失败 crcCode:{0},curCrcCode{1}", pack.CrcValue, crc);
    Decrypt(pack);
    if (pack.MessageID == msg::MsgID::HeartbeatID) m_profiler.UpdateTime(_type, pack.Deserialize<msg::Heartbeat>());
}

void NetworkConn::AddRecvPacks(std::vector<PackPtr> packs) {
    std::move(packs.begin(), packs.end(), std::back_inserter(m_recvSwitchPacks));
}

void NetworkConn::UpdatePacks(float seconds) {
    if (const auto link = socket()) link->Update(seconds);
    for (const PackPtr& pack : std::exchange(m_recvSwitchPacks, {})) {
        Links::Instance().onReceived(pack->MessageID);
        // Marks the request as answered before the handler runs, because the handler may send the next request.
        if (const auto link = socket(); link && KeepsRequests()) link->UpdateAck(*pack);
        if (!_handler.HasHandler(pack->MessageID)) LogUnhandled(*pack);
        _handler.HandleMsg(pack);
    }
}

// Logs a message that nothing in this client needs, because its id may be wrong. Logs each id only once, because
// platforms may also send many such messages without a fault.
void NetworkConn::LogUnhandled(const Pack& pack) {
    const msg::MsgID id = std::min(pack.MessageID, NO_ID);
    if (MsgHandler::IsFrequent(id) || !m_unhandled.insert(id).second) return;
    if (id == NO_ID) {
        Debug::LogFormat("{0}: a message id above 65535 has arrived. {1}", m_strName, CAUSES_OF_NO_ID);
    } else {
        Debug::LogFormat("{0}: {1}, {2} bytes, has no handler", m_strName, id, pack.Length);
    }
}

// ---- Events

void NetworkConn::Update(float seconds) {
    const auto alive = weak_from_this().lock();
    if (const auto link = socket(); link && m_firstNetwork.empty()) m_firstNetwork = m_matchNetwork = link->Route();
    UpdatePacks(seconds);
    const NetworkEvent event = _networkEventState.exchange(NetworkEvent::none);
    if (event == NetworkEvent::none) return;
    // Handles the server's last packets before the listeners are notified. These packets may have arrived together with
    // the disconnect.
    if (event == NetworkEvent::disconnected) UpdatePacks(0);
    Debug::LogFormat("Set networkEventState, {0} {1}. Reason:{2}", _type, NetworkEvent::none, "Notify Event");
    NotifyAllListener(event);
}

void NetworkConn::SetEventState(NetworkEvent event, std::string_view reason) {
    NetworkEvent last = _networkEventState;
    do {
        // If a gateway accepts us and hangs up in the same frame, the disconnect counts.
        if (IsToGateway() && event == NetworkEvent::connected && last == NetworkEvent::disconnected) return;
    } while (!_networkEventState.compare_exchange_weak(last, event));
    Debug::LogFormat("Set networkEventState, {0} {1}. Reason:{2}", _type, event, reason);
}

// A login server is ready as soon as the socket is connected. The other servers are ready only when their gateway has
// answered the handshake.
void NetworkConn::OnConnected() {
    if (!_isUDP) curPack = nullptr;  // drops a partial packet from an earlier connect
    if (_type == NetworkConnType::eLoginServer) SetEventState(NetworkEvent::connected, "OnConnected LoginServer");
    if (!IsToGateway()) return;
    const msg::GatewayHandshakeReq request{.acc_id = ClientStatus::Instance().platformAccountId.get(),
                                           .dest_srv_id = ServerId()};
    if (request.dest_srv_id != 0) {
        Send({.msgID = msg::MsgID::GatewayHandshakeReqID, .buffer = Encode(request)}, false);
    } else {
        Debug::LogWarningFormat("{0}: the server's id ({1}) is 0, so the client sends no handshake.", m_strName,
                                _type == NetworkConnType::eGameServer ? "relay_id" : "plat_id");
    }
}

void NetworkConn::AddEventListener(Listener& listener) {
    const auto isListener = [&](const Entry& e) { return e.listener == &listener && !e.life.expired(); };
    if (std::any_of(m_listeners.begin(), m_listeners.end(), isListener)) return;
    m_listeners.push_back({&listener, listener.life()});
}

void NetworkConn::RemoveEventListener(Listener& listener) {
    std::erase_if(m_listeners, [&](const Entry& e) { return e.listener == &listener; });
}

// Iterates over a copy of the list, because a listener may add or remove listeners.
void NetworkConn::NotifyAllListener(NetworkEvent event) {
    const auto listeners = m_listeners;
    for (const Entry& entry : listeners) {
        if (!entry.life.expired()) entry.listener->OnEvent(event, *this);
    }
}

}  // namespace hc
