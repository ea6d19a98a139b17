// A session's second reliable protocol: KCP, as other programs speak it too. Where RcpEx carries a stream of bytes, this
// one carries whole messages, in order. It cuts them into numbered segments, of which several may share a datagram:
//
//     conversation 4, command 1, segments still to come of this message 1, free places in the sender's window 2,
//     time 4, number 4, first number that the sender hasn't received yet 4, length 4; then the data
//
// Numbers are little-endian. One thread drives it; only Send may be called from anywhere.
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
    // Its receiver needs a place for each segment, and 128 are usual.
    static constexpr size_t kLongestMessage = 128 * kLongestSegment;

    MessageEngine(uint32_t conversation, Output output);
    void Tune(const SessionConfigure& configure);

    // Throws ArgumentError for an empty message, and for one that is too long.
    void Send(std::string_view message);
    // Sends what is due, once in each interval.
    void Update(uint32_t tick);
    // What is damaged or not of this conversation is ignored.
    void Input(uint32_t tick, std::string_view datagram);
    // The next message, once all of it is there.
    std::optional<std::string> Recv();

private:
    // A receipt gives back number and time of what it acknowledges. The last two are about free places.
    enum class Command : uint8_t { data = 81, receipt, question, answer };
    struct Segment {
        uint8_t following = 0;
        std::string bytes{};
    };
    struct Flight {
        Segment segment;
        uint32_t sends = 0;
        uint32_t sentAt = 0;
        uint32_t timeout = 0;
        uint32_t overtaken = 0;  // by so many receipts of later ones
        bool hasArrived = false;
    };
    struct Message {
        std::string bytes{};
        size_t segments = 0;
    };
    struct Receipt {
        uint32_t number, time;
    };

    void Launch();
    void SendDue(uint32_t tick);
    void SendFlight(Flight& flight, uint32_t number, uint32_t tick);
    void AskForRoom(uint32_t tick);
    void Put(Command command, uint32_t number, uint32_t time, uint8_t following = 0, std::string_view data = {});
    void Leave();
    size_t SendWindow() const;

    void TakeReceipt(uint32_t tick, const Receipt& receipt);
    void TakeDelivered(uint32_t firstMissing);
    void TakeData(const Receipt& receipt, Segment segment);
    size_t FreePlaces() const;

    const uint32_t m_conversation;
    const Output m_output;

    bool m_isEager = false;
    bool m_heedsCongestion = true;
    uint32_t m_interval = 100;
    uint32_t m_fastResend = 0;
    size_t m_sendWindow = 32;
    size_t m_receiveWindow = 128;

    SwitchQueue<std::string> m_messages;
    std::deque<Segment> m_waiting;
    std::deque<Flight> m_flights;  // from m_firstFlight on
    uint32_t m_firstFlight = 0;
    size_t m_peerRoom = 32;
    uint32_t m_nextQuestion = 0;
    uint32_t m_questionPause = 0;  // none while the other side has room
    double m_congestionWindow = 2;
    double m_knownWindow = 1e9;  // beyond it, it grows slowly
    ReliableRtoCalc m_rtoCalc;
    std::optional<uint32_t> m_lastFlush;
    std::string m_datagram;  // is being filled

    std::map<uint32_t, Segment> m_early;  // by number
    uint32_t m_firstMissing = 0;
    Message m_begun;  // is arriving
    std::deque<Message> m_whole;
    size_t m_unread = 0;  // segments of those
    std::vector<Receipt> m_receipts;
    bool m_owesAnswer = false;
};

}  // namespace KcpLink
