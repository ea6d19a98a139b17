/*
 * Turns a client's bytes into packets for the service, and the service's messages into bytes.
 * ServeNext handles at most one packet a call: it fills the packet from the unread bytes, over
 * several calls if need be, and Deliver checks it before the service sees it. Messages leave at
 * once, or go into the fault injector, which later calls of ServeNext empty.
 */
#include "standin/wire/Line.h"

#include <utility>

#include "base/Crc16.h"
#include "base/Debug.h"
#include "base/LittleEndian.h"

namespace hc::standin {

namespace {

// In bytes, far above any request. A client that announces a longer body doesn't use this protocol.
constexpr uint32_t kLongestBody = 1 << 18;

}  // namespace

void Line::SendBody(msg::MsgID id, std::string body) {
    m_faultInjector ? m_faultInjector->Put(id, body, m_request) : SendBytes(PacketBytes(id, std::move(body)));
}

void Line::SendDelayedMessages() {
    while (auto message = m_faultInjector ? m_faultInjector->Take() : std::nullopt) {
        SendBytes(PacketBytes(message->first, std::move(message->second)));
    }
}

std::string Line::PacketBytes(msg::MsgID id, std::string body) const {
    const auto length = static_cast<uint32_t>(body.size());
    const auto finish = [&](Pack&& pack) {
        // The header got its length before this, so the cipher must keep the body's size. The
        // checksum below covers the body as it is sent.
        if (enciphers && cipher.enDecrypt(body)) pack.SetEncrypted();
        std::string bytes = pack.HeaderBuffer.GetByteBuffer() + body;
        AppendLittleEndian(bytes, Crc16::Of(bytes));
        return bytes;
    };
    return m_kind == Kind::stream ? finish(PackTCP(0, id, length, player)) : finish(PackUDP(0, id, length));
}

void Line::ServeNext(Service& service) {
    if (!m_faultInjector && !service.faults.isNone()) {
        m_faultInjector.emplace(service.faults);
        // With seed 7, this line's injector gets 7 and the next line's gets 8. Seed 0 stays 0.
        if (service.faults.seed != 0) ++service.faults.seed;
    }
    SendDelayedMessages();
    if (m_isEnding) m_unread.clear();
    if (m_unread.empty()) return;
    if (!m_arriving && m_kind == Kind::stream) m_arriving = std::make_shared<PackTCP>();
    if (!m_arriving) m_arriving = std::make_shared<PackUDP>();
    std::string_view rest = m_unread;
    const bool isWhole = m_arriving->FillPack(rest);
    m_unread.erase(0, m_unread.size() - rest.size());
    // Tested even while the packet is incomplete, so that the server doesn't collect a huge body
    // first.
    if (m_arriving->Length > kLongestBody) return HangUp();
    if (!isWhole) return;
    m_lastHeard = Clock::Now();
    m_hasSpoken = true;
    // Empties m_arriving before the packet is handled, so that the next call starts a new one.
    Deliver(*std::exchange(m_arriving, nullptr), service);
}

void Line::Deliver(Pack& pack, Service& service) {
    // After a damaged packet, it is unknown where the next one begins.
    if (Crc16::Of(pack.Assembly()) != pack.CrcValue) return HangUp();
    if (HasWrongPlayerId(pack)) return;
    std::string body = pack.BodyBuffer.GetByteBuffer();
    if (pack.IsEncrypted() && cipher.enDecrypt(body)) pack.BodyBuffer.Assign(std::move(body));
    // While the service runs, SendBody passes this packet to the fault injector along with each
    // message.
    m_request = &pack;
    try {
        if (!service.intercept || !service.intercept(*this, pack)) service.OnPack(*this, pack);
    } catch (const std::exception& exception) {
        Debug::LogWarningFormat("Stand-in: The message {0} is ignored. {1}", pack.MessageID, exception.what());
    }
    m_request = nullptr;
}

// Returns whether the packet has the id of another player. Only packets of stream connections contain a player id.
bool Line::HasWrongPlayerId(const Pack& pack) const {
    return isAuthenticated && m_kind == Kind::stream && static_cast<const PackTCP&>(pack).AccountID != player;
}

}  // namespace hc::standin
