// A session's second reliable protocol, which is compatible with KCP. While RcpEx carries a stream of bytes, this
// protocol carries whole messages, in order. It cuts them into numbered segments. A datagram may hold several segments,
// each with this header (sizes in bytes):
//
//     conversation 4, command 1, segments still to come of this message 1, free slots in the sender's receive window 2,
//     time 4, number 4, first number that the sender hasn't received yet 4, length 4; then the data
//
// Numbers are little-endian. One thread drives the engine; only Send() may be called from any thread.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/net/datagram/ReliableRtoCalc.h"
#include "client/net/datagram/SessionConfigure.h"
#include "client/net/datagram/SwitchQueue.h"

namespace KcpLink {

class MessageEngine {
public:
    using Output = std::function<void(std::string datagram)>;

    static constexpr size_t kLongestDatagram = 1400, kHeadSize = 24;
    static constexpr size_t kLongestSegment = kLongestDatagram - kHeadSize;
    // A longer message wouldn't fit into the receiver's window, which usually has 128 slots: one for each segment.
    static constexpr size_t kLongestMessage = 128 * kLongestSegment;

    MessageEngine(uint32_t conversation, Output output);
    void Tune(const SessionConfigure& configure);

    // Throws ArgumentError for an empty message, and for one that is too long.
    void Send(std::string_view message);
    // Sends what is due, at most once per SessionConfigure::Interval. `tick` is the clock in milliseconds.
    void Update(uint32_t tick);
    // Reads a received datagram. Stops at a segment that is damaged or belongs to another conversation.
    void Input(uint32_t tick, std::string_view datagram);
    // Returns the next message, or nullopt if it isn't complete yet.
    std::optional<std::string> Recv();

private:
    // `data` carries a segment. `ack` acknowledges a segment, and repeats its number and time. `probe` is a
    // window probe: it asks how many free slots the receiver's window has. `windowSize` returns their number.
    enum class Command : uint8_t { data = 81, ack, probe, windowSize };
    struct Segment {
        uint8_t following = 0;
        std::string bytes{};
    };
    struct Flight {
        Segment segment;
        uint32_t sends = 0;
        uint32_t sentAt = 0;
        uint32_t timeout = 0;
        uint32_t overtaken = 0;  // number of later segments acknowledged since this one was sent
        bool hasArrived = false;
    };
    struct Message {
        std::string bytes{};
        size_t segments = 0;
    };
    struct Ack {
        uint32_t number, time;
    };

    void FillSendWindow();
    void SendDue(uint32_t tick);
    void SendSegment(Flight& flight, uint32_t number, uint32_t tick);
    void ProbeWindow(uint32_t tick);
    void Put(Command command, uint32_t number, uint32_t time, uint8_t following = 0, std::string_view data = {});
    void Flush();
    size_t SendWindow() const;

    void HandleAck(uint32_t tick, const Ack& ack);
    void HandleUna(uint32_t firstMissing);
    void HandleData(const Ack& ack, Segment segment);
    size_t FreeSlots() const;

    const uint32_t m_conversation;
    const Output m_output;

    bool m_noDelay = false;
    bool m_heedsCongestion = true;
    uint32_t m_interval = 100;
    uint32_t m_fastResend = 0;
    size_t m_sendWindow = 32;
    size_t m_receiveWindow = 128;

    SwitchQueue<std::string> m_messages;
    std::deque<Segment> m_waiting;
    std::deque<Flight> m_flights;  // segments in flight, numbered from m_firstFlight on
    uint32_t m_firstFlight = 0;
    size_t m_peerWindow = 32;
    uint32_t m_nextProbe = 0;
    uint32_t m_probeInterval = 0;  // milliseconds between window probes; 0 while the receiver has free slots
    double m_congestionWindow = 2;
    double m_slowStartThreshold = 1e9;  // above it, m_congestionWindow grows slowly
    ReliableRtoCalc m_rtoCalc;
    std::optional<uint32_t> m_lastFlush;
    std::string m_datagram;  // datagram that is being filled

    std::map<uint32_t, Segment> m_early;  // received segments, by number, until all earlier ones have arrived
    uint32_t m_firstMissing = 0;
    Message m_begun;  // message of which only a part has arrived
    std::deque<Message> m_whole;
    size_t m_unread = 0;  // number of segments in m_whole
    std::vector<Ack> m_acks;
    bool m_owesWindowSize = false;
};

}  // namespace KcpLink
