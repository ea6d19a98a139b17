#include "client/net/datagram/ReliableBuffer.h"

#include <algorithm>

#include "base/LittleEndian.h"
#include "client/net/datagram/ReliableFlusher.h"

using namespace KcpLink::ReliableDefines;
using hc::ReadLittleEndian;

namespace KcpLink {
namespace {

// Compares by the difference, since clocks wrap.
bool IsDue(uint32_t at, uint32_t now) {
    return static_cast<int32_t>(now - at) >= 0;
}

}  // namespace

ReliableBuffer::ReliableBuffer(uint16_t maxWindowSize, size_t maxPacketLength)
    : m_maxWindowSize(maxWindowSize)
    , m_maxPacketLength(maxPacketLength)
    , m_sendWindowSize(std::max<uint16_t>(maxWindowSize / 4, 1))
    , m_sendBuffer(maxWindowSize)
    , m_recvWindowSize(m_sendWindowSize)
    , m_recvBuffer(maxWindowSize)
    , m_ackQueue(maxWindowSize) {}

void ReliableBuffer::Put(std::string_view bytes) {
    m_putBuffer += bytes;
    PutSendBuffer();
}

// Moves as many of the waiting bytes into packets as the window allows.
void ReliableBuffer::PutSendBuffer() {
    std::string_view rest = m_putBuffer;
    const auto Fill = [&](SendData& packet) {
        const size_t count = std::min(m_maxPacketLength - packet.data.size(), rest.size());
        packet.data += rest.substr(0, count);
        rest.remove_prefix(count);
    };
    if (!m_sendBuffer.Empty() && m_sendBuffer.Tail().resent == 0) Fill(m_sendBuffer.Tail());
    while (!rest.empty() && m_sendBuffer.Count() < m_sendWindowSize) {
        SendData& packet = m_sendBuffer.Push();
        packet.sn = m_sendNextSn;
        packet.resent = packet.resendts = packet.rto = 0;
        packet.ack = false;
        packet.data.clear();
        m_sendNextSn = CalcNextSequenceNo(m_sendNextSn);
        Fill(packet);
    }
    m_putBuffer.erase(0, m_putBuffer.size() - rest.size());
}

void ReliableBuffer::Update(uint32_t tick, ReliableFlusher& flusher, size_t redundant) {
    flusher.Start({tick, m_recvEarliestSn, m_sendWindowSize});
    SendAcks(flusher);

    bool hasNew = false;
    m_redundants.clear();
    for (size_t i = 0; i < m_sendBuffer.Count(); ++i) {
        SendData& packet = m_sendBuffer[i];
        if (packet.ack) continue;
        if (packet.resent == 0 || IsDue(packet.resendts, tick)) {
            hasNew |= packet.resent == 0;
            Send(packet, tick, flusher);
        } else if (redundant > 0) {
            if (m_redundants.size() == redundant) m_redundants.erase(m_redundants.begin());
            m_redundants.push_back(i);
        }
    }
    if (hasNew) {
        for (const size_t i : m_redundants) {
            if (!flusher.HasRoomForCopy(m_sendBuffer[i].data.size())) break;
            Send(m_sendBuffer[i], tick, flusher);
        }
    }
    flusher.End();
    PutSendBuffer();
}

// Sends the queued acknowledgements, but not those of packets before the next expected one, because the datagram's head
// already acknowledges these. The last one is always sent, because the other side measures the round trip with it.
void ReliableBuffer::SendAcks(ReliableFlusher& flusher) {
    for (size_t i = 0; i < m_ackQueue.Count(); ++i) {
        const Ack& ack = m_ackQueue[i];
        const bool isLast = i + 1 == m_ackQueue.Count();
        if (isLast || !IsBehind(ack.sn, m_recvEarliestSn)) flusher.Ack(ack.sn, ack.ts);
    }
    m_ackQueue.Clear();
}

void ReliableBuffer::Send(SendData& packet, uint32_t tick, ReliableFlusher& flusher) {
    flusher.Push(packet.sn, packet.data);
    packet.rto = m_rtoCalc.NextRto(packet.rto);
    packet.resendts = tick + packet.rto;
    ++packet.resent;
}

void ReliableBuffer::Input(uint32_t tick, std::string_view datagram) {
    if (datagram.size() < HEAD_SIZE) return;
    const auto ts = ReadLittleEndian<uint32_t>(datagram);
    const auto una = ReadLittleEndian<uint32_t>(datagram, 4);
    const auto wnd = ReadLittleEndian<uint16_t>(datagram, 8);
    m_recvWindowSize = std::max(m_recvWindowSize, std::min(wnd, m_maxWindowSize));
    HandleUna(una);
    if (ReadCommands(tick, ts, datagram.substr(HEAD_SIZE))) ShortenTimeouts();
}

// Executes a datagram's commands, up to the first incomplete one. Returns whether there was an acknowledgement.
bool ReliableBuffer::ReadCommands(uint32_t tick, uint32_t ts, std::string_view commands) {
    bool hasAck = false;
    while (!commands.empty()) {
        const auto command = static_cast<uint8_t>(commands.front());
        commands.remove_prefix(1);
        if (command == ACK) {
            hasAck = true;
            if (commands.size() < 8) break;
            HandleAck(tick, ReadLittleEndian<uint32_t>(commands), ReadLittleEndian<uint32_t>(commands, 4));
            commands.remove_prefix(8);
        } else if (command == PUSH) {
            if (commands.size() < 6) break;
            const auto sn = ReadLittleEndian<uint32_t>(commands);
            const auto length = ReadLittleEndian<uint16_t>(commands, 4);
            commands.remove_prefix(6);
            if (commands.size() < length) break;
            HandlePush(sn, ts, commands.substr(0, length));
            commands.remove_prefix(length);
        }
    }
    return hasAck;
}

void ReliableBuffer::HandleUna(uint32_t una) {
    const uint32_t count = CalcDiffSequenceNo(m_sendEarliestSn, una);
    // Ignores an acknowledgement that is outdated, or that includes packets which weren't sent yet.
    if (count == 0 || count > m_sendBuffer.Count() || m_sendBuffer[count - 1].resent == 0) return;
    for (uint32_t i = 0; i < count; ++i) PopSent();
}

void ReliableBuffer::HandleAck(uint32_t tick, uint32_t sn, uint32_t ts) {
    m_sendWindowSize = static_cast<uint16_t>(std::min(m_sendWindowSize * 2, int{m_maxWindowSize}));
    if (IsDue(ts, tick)) m_rtoCalc.Update(tick - ts);

    const uint32_t i = CalcDiffSequenceNo(m_sendEarliestSn, sn);
    if (i < m_sendBuffer.Count() && m_sendBuffer[i].resent > 0) m_sendBuffer[i].ack = true;
    while (!m_sendBuffer.Empty() && m_sendBuffer.Top().ack) PopSent();
}

void ReliableBuffer::PopSent() {
    m_sendBuffer.Pop();
    m_sendEarliestSn = CalcNextSequenceNo(m_sendEarliestSn);
}

void ReliableBuffer::HandlePush(uint32_t sn, uint32_t ts, std::string_view payload) {
    if (sn == SEQUENCE_COUNT) return;  // no packet has this number
    // A packet that leaves a gap after the newest one so far isn't acknowledged yet. One that was already delivered is
    // acknowledged again, since the first acknowledgement may have been lost.
    const uint32_t i = CalcDiffSequenceNo(m_recvEarliestSn, sn);
    if (i <= m_recvBuffer.Count() && i < m_recvWindowSize) PutAck(sn, ts);
    if (IsBehind(sn, m_recvEarliestSn)) PutAck(sn, ts);
    if (i >= m_recvWindowSize) return;

    while (m_recvBuffer.Count() <= i) m_recvBuffer.Push().available = false;
    RecvData& packet = m_recvBuffer[i];
    if (packet.available) return;
    packet.available = true;
    packet.data = payload;
}

void ReliableBuffer::PutAck(uint32_t sn, uint32_t ts) {
    for (size_t i = 0; i < m_ackQueue.Count(); ++i) {
        if (m_ackQueue[i].sn == sn) return;
    }
    if (m_ackQueue.Full()) m_ackQueue.Pop();
    m_ackQueue.Push() = {sn, ts};
}

// After a new measurement of the round trip, no packet waits longer than the new time-out.
void ReliableBuffer::ShortenTimeouts() {
    const uint32_t rto = m_rtoCalc.rto();
    for (size_t i = 0; i < m_sendBuffer.Count(); ++i) {
        SendData& packet = m_sendBuffer[i];
        if (packet.ack || packet.rto <= rto) continue;
        packet.resendts -= packet.rto - rto;
        packet.rto = rto;
    }
}

std::optional<std::string> ReliableBuffer::Get() {
    if (m_recvBuffer.Empty() || !m_recvBuffer.Top().available) return std::nullopt;
    std::string payload = m_recvBuffer.Top().data;
    m_recvBuffer.Pop();
    m_recvEarliestSn = CalcNextSequenceNo(m_recvEarliestSn);
    return payload;
}

}  // namespace KcpLink
