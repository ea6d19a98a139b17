/*
 * Cuts messages into segments, sends them until they are acknowledged, and joins received segments
 * into messages again. Send() only queues; Update() then does all the sending, moving segments
 * from m_waiting to m_flights as the windows allow and packing them with acknowledgements into
 * datagrams. Input() applies the acknowledgements to m_flights and gathers data in m_early until
 * it is in order, then in m_begun until a message is whole and Recv() can return it. What Input()
 * owes the other side waits for the next Update().
 */
#include "client/net/datagram/MessageEngine.h"

#include <algorithm>
#include <utility>

#include "base/Errors.h"
#include "base/LittleEndian.h"

namespace KcpLink {

namespace {

using hc::AppendLittleEndian;
using hc::ReadLittleEndian;

// Times are in milliseconds.
constexpr uint32_t kShortestTimeout = 100, kShortestNoDelayTimeout = 30, kLongestTimeout = 5000;
constexpr uint32_t kFirstProbe = 7000, kLongestProbeInterval = 120'000;
constexpr size_t kMostSegments = 256;  // in one message, since `following` has one byte

// The signed difference keeps the order right when the counter wraps, for values less than 2^31
// apart: 0xFFFFFFFF is before 1, as the difference is -2.
bool IsBefore(uint32_t one, uint32_t other) {
    return static_cast<int32_t>(one - other) < 0;
}

}  // namespace

MessageEngine::MessageEngine(uint32_t conversation, Output output)
    : m_conversation(conversation), m_output(std::move(output)) {}

// A negative value leaves its setting unchanged, and so does a window of 0. The receive window is
// capped at 0xFFFF because the header reports free slots in two bytes.
void MessageEngine::Tune(const SessionConfigure& configure) {
    if (configure.NoDelay >= 0) m_noDelay = configure.NoDelay >= 1;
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
    // The first call always passes, since m_lastFlush is still empty. The unsigned difference
    // stays right when the clock wraps.
    if (m_lastFlush && tick - *m_lastFlush < m_interval) return;
    m_lastFlush = tick;
    for (const Ack& ack : std::exchange(m_acks, {})) Put(Command::ack, ack.number, ack.time);
    if (std::exchange(m_owesWindowSize, false)) Put(Command::windowSize, 0, tick);
    ProbeWindow(tick);
    FillSendWindow();
    SendDue(tick);
    Flush();
}

// Sends window probes while the receiver's window is full. The receiver also reports by itself that it has free slots
// again, but only once, and that datagram may be lost.
void MessageEngine::ProbeWindow(uint32_t tick) {
    // The first update that finds the window full only arms the timer. Probes then follow after
    // 7000 ms, 10500 ms, 15750 ms and so on, up to 120000 ms apart, until free slots are reported.
    if (m_peerWindow > 0) {
        m_probeInterval = 0;
    } else if (m_probeInterval == 0) {
        m_probeInterval = kFirstProbe;
        m_nextProbe = tick + m_probeInterval;
    } else if (!IsBefore(tick, m_nextProbe)) {
        Put(Command::probe, 0, tick);
        m_probeInterval = std::min(m_probeInterval + m_probeInterval / 2, kLongestProbeInterval);
        m_nextProbe = tick + m_probeInterval;
    }
}

void MessageEngine::FillSendWindow() {
    for (const std::string& message : m_messages.Switch()) {
        // Counts down to 0, which marks the last segment. A message of 3000 bytes gives (3000 - 1)
        // / 1376 = 2, so its segments carry 2, 1 and 0, with 1376, 1376 and 248 bytes. Send() has
        // refused empty messages, for which the subtraction would wrap.
        size_t following = (message.size() - 1) / kLongestSegment;
        for (size_t at = 0; at < message.size(); at += kLongestSegment) {
            m_waiting.push_back({static_cast<uint8_t>(following--), message.substr(at, kLongestSegment)});
        }
    }
    for (; !m_waiting.empty() && m_flights.size() < SendWindow(); m_waiting.pop_front()) {
        m_flights.push_back({std::move(m_waiting.front())});
    }
}

size_t MessageEngine::SendWindow() const {
    const size_t window = std::min(m_sendWindow, m_peerWindow);
    return m_heedsCongestion ? std::min(window, static_cast<size_t>(m_congestionWindow)) : window;
}

void MessageEngine::SendDue(uint32_t tick) {
    uint32_t number = m_firstFlight;
    bool isAnyLost = false;
    for (Flight& flight : m_flights) {
        // Fast resend: enough later segments were acknowledged to treat this one as lost before
        // its time-out. An m_fastResend of 0 turns this off.
        const bool isOvertaken = m_fastResend != 0 && flight.overtaken >= m_fastResend;
        if (!flight.hasArrived && (flight.sends == 0 || isOvertaken || tick - flight.sentAt >= flight.timeout)) {
            isAnyLost |= flight.sends > 0;
            SendSegment(flight, number, tick);
        }
        ++number;
    }
    // Halves the window once per pass, however many segments were sent again: 8 becomes 4, and
    // from there it grows slowly.
    if (isAnyLost) m_slowStartThreshold = m_congestionWindow = std::max(m_congestionWindow / 2, 1.0);
}

void MessageEngine::SendSegment(Flight& flight, uint32_t number, uint32_t tick) {
    const uint32_t first = std::max(m_rtoCalc.rto(), m_noDelay ? kShortestNoDelayTimeout : kShortestTimeout);
    // Each repeat waits longer than the last: 200 ms becomes 400 ms, or 300 ms without delay. The
    // first attempt ignores this value, since its timeout is still 0.
    const uint32_t longer = flight.timeout + (m_noDelay ? flight.timeout / 2 : flight.timeout);
    flight.timeout = std::min(flight.sends++ == 0 ? first : longer, kLongestTimeout);
    flight.sentAt = tick;
    flight.overtaken = 0;
    Put(Command::data, number, tick, flight.segment.following, flight.segment.bytes);
}

void MessageEngine::Put(Command command, uint32_t number, uint32_t time, uint8_t following, std::string_view data) {
    // Flushing before appending keeps segments whole and datagrams within the limit. A full
    // segment of 24 + 1376 bytes exactly fills an empty one.
    if (m_datagram.size() + kHeadSize + data.size() > kLongestDatagram) Flush();
    AppendLittleEndian(m_datagram, m_conversation);
    AppendLittleEndian(m_datagram, static_cast<uint8_t>(command));
    AppendLittleEndian(m_datagram, following);
    AppendLittleEndian(m_datagram, static_cast<uint16_t>(FreeSlots()));
    AppendLittleEndian(m_datagram, time);
    AppendLittleEndian(m_datagram, number);
    AppendLittleEndian(m_datagram, m_firstMissing);
    AppendLittleEndian(m_datagram, static_cast<uint32_t>(data.size()));
    m_datagram += data;
}

void MessageEngine::Flush() {
    if (!m_datagram.empty()) m_output(std::exchange(m_datagram, {}));
}

// ---- receiving

void MessageEngine::Input(uint32_t tick, std::string_view datagram) {
    while (datagram.size() >= kHeadSize) {
        const auto command = static_cast<Command>(datagram[4]);
        const auto length = ReadLittleEndian<uint32_t>(datagram, 20);
        if (ReadLittleEndian<uint32_t>(datagram) != m_conversation || command < Command::data ||
            command > Command::windowSize || length > datagram.size() - kHeadSize) {
            return;
        }
        const Ack ack{ReadLittleEndian<uint32_t>(datagram, 12), ReadLittleEndian<uint32_t>(datagram, 8)};
        m_peerWindow = ReadLittleEndian<uint16_t>(datagram, 6);
        // Must run before HandleUna(), which may remove the acknowledged segment from m_flights.
        // Its round trip would then go unmeasured.
        if (command == Command::ack) HandleAck(tick, ack);
        HandleUna(ReadLittleEndian<uint32_t>(datagram, 16));
        if (command == Command::probe) m_owesWindowSize = true;
        if (command == Command::data) {
            HandleData(ack, {static_cast<uint8_t>(datagram[5]), std::string(datagram.substr(kHeadSize, length))});
        }
        datagram.remove_prefix(kHeadSize + length);
    }
}

// Segment numbers wrap, so they are compared by their distance from m_firstFlight.
void MessageEngine::HandleAck(uint32_t tick, const Ack& ack) {
    const uint32_t place = ack.number - m_firstFlight;
    // A number before m_firstFlight wraps to a huge place and is ignored like one beyond the end.
    // A repeated acknowledgement stops here too, so it isn't measured or counted twice.
    if (place >= m_flights.size() || std::exchange(m_flights[place].hasArrived, true)) return;
    if (!IsBefore(tick, ack.time)) m_rtoCalc.Update(tick - ack.time);
    for (uint32_t i = 0; i < place; ++i) {
        // Counts only if the acknowledged copy was sent no earlier than this segment's latest
        // copy. Otherwise a segment that was just sent again would at once seem overtaken.
        if (!IsBefore(ack.time, m_flights[i].sentAt)) ++m_flights[i].overtaken;
    }
}

void MessageEngine::HandleUna(uint32_t firstMissing) {
    const uint32_t delivered = firstMissing - m_firstFlight;
    // With flights 10 to 13, a firstMissing of 12 marks 10 and 11. An outdated 9 gives a distance
    // of 2^32 - 1, which exceeds the flight count, so nothing is marked.
    for (uint32_t i = 0; delivered <= m_flights.size() && i < delivered; ++i) m_flights[i].hasArrived = true;
    // Also removes segments that HandleAck() marked, once no gap is left before them.
    for (; !m_flights.empty() && m_flights.front().hasArrived; ++m_firstFlight) {
        m_flights.pop_front();
        // Below the threshold the window grows by 1 per removed segment, above it by about 1 per
        // window: 4 becomes 4.25.
        const double growth = m_congestionWindow < m_slowStartThreshold ? 1 : 1 / m_congestionWindow;
        m_congestionWindow = std::min(m_congestionWindow + growth, static_cast<double>(m_sendWindow));
    }
}

void MessageEngine::HandleData(const Ack& ack, Segment segment) {
    const bool isOld = IsBefore(ack.number, m_firstMissing);
    // A segment beyond the window is neither stored nor acknowledged, so the sender will send it
    // again. An old one is acknowledged again below, since the first acknowledgement may have been
    // lost.
    if (!isOld && ack.number - m_firstMissing >= FreeSlots()) return;
    if (m_acks.size() < 2 * m_receiveWindow) m_acks.push_back(ack);
    if (!isOld) m_early.emplace(ack.number, std::move(segment));

    while (auto next = m_early.extract(m_firstMissing)) {
        ++m_firstMissing;
        // A message with too many segments or without any bytes is invalid, and is dropped as a whole.
        if (++m_begun.segments <= kMostSegments) m_begun.bytes += next.mapped().bytes;
        if (next.mapped().following > 0) continue;
        if (m_begun.segments <= kMostSegments && !m_begun.bytes.empty()) {
            m_unread += m_begun.segments;
            m_whole.push_back(std::move(m_begun));
        }
        // Needed after the move as well, which leaves the segment count as it was.
        m_begun = {};
    }
}

size_t MessageEngine::FreeSlots() const {
    // Only segments of whole, unread messages take up slots. They can outnumber the window, as a
    // message counts only once it is complete; the minimum then keeps the result at 0.
    return m_receiveWindow - std::min(m_receiveWindow, m_unread);
}

std::optional<std::string> MessageEngine::Recv() {
    if (m_whole.empty()) return std::nullopt;
    // Must be checked before m_unread shrinks, because afterwards the window no longer looks full.
    if (FreeSlots() == 0) m_owesWindowSize = true;  // the sender may be waiting for free slots
    const Message message = std::move(m_whole.front());
    m_whole.pop_front();
    m_unread -= message.segments;
    return message.bytes;
}

}  // namespace KcpLink
