#include "client/net/datagram/MessageEngine.h"

#include <algorithm>
#include <utility>

#include "base/Errors.h"
#include "base/LittleEndian.h"

namespace KcpLink {

namespace {

using hc::AppendLittleEndian;
using hc::ReadLittleEndian;

constexpr size_t kHeadSize = 15;
constexpr size_t kPieceSize = 512;  // no network cuts such a datagram up
constexpr uint32_t kShortestTimeout = 100, kShortestEagerTimeout = 30, kLongestTimeout = 5000;

}  // namespace

MessageEngine::MessageEngine(uint32_t conversation, Output output)
    : m_conversation(conversation), m_output(std::move(output)) {}

void MessageEngine::Tune(const SessionConfigure& configure) {
    if (configure.NoDelay >= 0) m_isEager = configure.NoDelay >= 1;
    if (configure.Interval >= 0) m_interval = static_cast<uint32_t>(std::clamp(configure.Interval, 10, 5000));
    if (configure.Resend >= 0) m_fastResend = static_cast<uint32_t>(configure.Resend);
    if (configure.NC >= 0) m_heedsCongestion = configure.NC == 0;
    if (configure.SndWindow >= 1) m_sendWindow = static_cast<size_t>(configure.SndWindow);
    if (configure.RcvWindow >= 1) m_receiveWindow = static_cast<size_t>(std::min(configure.RcvWindow, 0xFFFF));
}

// ---- sending

void MessageEngine::Send(std::string_view message) {
    if (message.empty() || message.size() > kLongestMessage) throw hc::ArgumentError("No message has that length.");
    m_messages.Push(std::string(message));
}

void MessageEngine::Update(uint32_t tick) {
    if (m_lastFlush && tick - *m_lastFlush < m_interval) return;
    m_lastFlush = tick;
    for (const uint32_t number : std::exchange(m_receipts, {})) Emit(Kind::receipt, number);

    for (const std::string& message : m_messages.Switch()) {
        for (size_t at = 0; at < message.size(); at += kPieceSize) {
            m_waiting.push_back({at + kPieceSize >= message.size(), message.substr(at, kPieceSize)});
        }
    }
    for (; !m_waiting.empty() && m_flights.size() < SendWindow(); m_waiting.pop_front()) {
        m_flights.push_back({std::move(m_waiting.front())});
    }

    uint32_t number = m_firstFlight;
    bool isAnyLost = false;
    for (Flight& flight : m_flights) {
        const bool isOvertaken = m_fastResend != 0 && flight.overtaken >= m_fastResend;
        if (!flight.hasArrived && (flight.sends == 0 || isOvertaken || tick - flight.sentAt >= flight.timeout)) {
            isAnyLost |= flight.sends > 0;
            SendPiece(flight, number, tick);
        }
        ++number;
    }
    if (isAnyLost) m_congestionWindow = std::max(m_congestionWindow / 2, 1.0);
}

size_t MessageEngine::SendWindow() const {
    const size_t window = std::min(m_sendWindow, m_peerRoom);
    return m_heedsCongestion ? std::min(window, static_cast<size_t>(m_congestionWindow)) : window;
}

void MessageEngine::SendPiece(Flight& flight, uint32_t number, uint32_t tick) {
    const uint32_t first = std::max(m_rtoCalc.rto(), m_isEager ? kShortestEagerTimeout : kShortestTimeout);
    const uint32_t longer = flight.timeout + (m_isEager ? flight.timeout / 2 : flight.timeout);
    flight.timeout = std::min(flight.sends++ == 0 ? first : longer, kLongestTimeout);
    flight.sentAt = tick;
    flight.overtaken = 0;
    Emit(flight.piece.isLast ? Kind::lastPiece : Kind::piece, number, flight.piece.bytes);
}

void MessageEngine::Emit(Kind kind, uint32_t number, std::string_view payload) {
    std::string datagram;
    AppendLittleEndian(datagram, m_conversation);
    AppendLittleEndian(datagram, static_cast<uint8_t>(kind));
    AppendLittleEndian(datagram, number);
    AppendLittleEndian(datagram, m_firstMissing);
    AppendLittleEndian(datagram, static_cast<uint16_t>(m_receiveWindow));
    m_output(std::move(datagram += payload));
}

// ---- receiving

void MessageEngine::Input(uint32_t tick, std::string_view datagram) {
    if (datagram.size() < kHeadSize || ReadLittleEndian<uint32_t>(datagram) != m_conversation) return;
    const auto kind = static_cast<Kind>(datagram[4]);
    const auto number = ReadLittleEndian<uint32_t>(datagram, 5);
    if (kind == Kind::receipt) {
        m_peerRoom = std::max<size_t>(ReadLittleEndian<uint16_t>(datagram, 13), 1);
        TakeReceipt(tick, number, ReadLittleEndian<uint32_t>(datagram, 9));
    } else if ((kind == Kind::piece || kind == Kind::lastPiece) && datagram.size() > kHeadSize) {
        TakePiece(number, {kind == Kind::lastPiece, std::string(datagram.substr(kHeadSize))});
    }
}

// Numbers wrap, so they count as distances from the first that is under way.
void MessageEngine::TakeReceipt(uint32_t tick, uint32_t number, uint32_t firstMissing) {
    const uint32_t place = number - m_firstFlight, delivered = firstMissing - m_firstFlight;
    if (place < m_flights.size() && !std::exchange(m_flights[place].hasArrived, true)) {
        // Of a piece that went twice, nobody knows which one is answered.
        if (m_flights[place].sends == 1) m_rtoCalc.Update(tick - m_flights[place].sentAt);
        m_congestionWindow = std::min(m_congestionWindow + 1 / m_congestionWindow, static_cast<double>(m_sendWindow));
        for (uint32_t i = 0; i < place; ++i) ++m_flights[i].overtaken;
    }
    for (uint32_t i = 0; delivered <= m_flights.size() && i < delivered; ++i) m_flights[i].hasArrived = true;
    for (; !m_flights.empty() && m_flights.front().hasArrived; ++m_firstFlight) m_flights.pop_front();
}

void MessageEngine::TakePiece(uint32_t number, Piece piece) {
    const bool isOld = static_cast<int32_t>(number - m_firstMissing) < 0;
    if (!isOld && number - m_firstMissing >= m_receiveWindow) return;
    if (m_receipts.size() < 2 * m_receiveWindow) m_receipts.push_back(number);
    if (!isOld) m_early.emplace(number, std::move(piece));

    while (auto next = m_early.extract(m_firstMissing)) {
        ++m_firstMissing;
        // What no sender of ours would make is dropped whole.
        if (m_begun.size() <= kLongestMessage) m_begun += next.mapped().bytes;
        if (!next.mapped().isLast) continue;
        if (m_begun.size() <= kLongestMessage) m_whole.push_back(m_begun);
        m_begun.clear();
    }
}

std::optional<std::string> MessageEngine::Recv() {
    if (m_whole.empty()) return std::nullopt;
    std::string message = std::move(m_whole.front());
    m_whole.pop_front();
    return message;
}

}  // namespace KcpLink
