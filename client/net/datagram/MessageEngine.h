// A session's second reliable protocol. Where RcpEx carries a stream of bytes, this one carries whole messages, in order.
// It cuts them into numbered pieces, one for each datagram:
//
//     conversation 4, kind 1, number 4, first missing number 4, room 2, payload        all little-endian
//
// The kind is a piece, a message's last piece, or the receipt for one. One thread drives it; only Send may be called from
// anywhere.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "client/net/datagram/ReliableRtoCalc.h"
#include "client/net/datagram/SessionConfigure.h"
#include "client/net/datagram/SwitchQueue.h"

namespace KcpLink {

class MessageEngine {
public:
    using Output = std::function<void(std::string datagram)>;
    static constexpr size_t kLongestMessage = 1 << 20;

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
    enum class Kind : uint8_t { piece = 1, lastPiece, receipt };
    struct Piece {
        bool isLast = false;
        std::string bytes;
    };
    struct Flight {
        Piece piece;
        uint32_t sends = 0;
        uint32_t sentAt = 0;
        uint32_t timeout = 0;
        uint32_t overtaken = 0;  // by so many receipts of later pieces
        bool hasArrived = false;
    };

    size_t SendWindow() const;
    void SendPiece(Flight& flight, uint32_t number, uint32_t tick);
    void Emit(Kind kind, uint32_t number, std::string_view payload = {});
    void TakeReceipt(uint32_t tick, uint32_t number, uint32_t firstMissing);
    void TakePiece(uint32_t number, Piece piece);

    const uint32_t m_conversation;
    const Output m_output;

    bool m_isEager = false;
    bool m_heedsCongestion = true;
    uint32_t m_interval = 100;
    uint32_t m_fastResend = 0;
    size_t m_sendWindow = 32;
    size_t m_receiveWindow = 128;

    SwitchQueue<std::string> m_messages;
    std::deque<Piece> m_waiting;
    std::deque<Flight> m_flights;  // from m_firstFlight on
    uint32_t m_firstFlight = 0;
    size_t m_peerRoom = 32;
    double m_congestionWindow = 2;
    ReliableRtoCalc m_rtoCalc;
    std::optional<uint32_t> m_lastFlush;

    std::map<uint32_t, Piece> m_early;  // by number
    uint32_t m_firstMissing = 0;
    std::string m_begun;  // the message that is arriving
    std::deque<std::string> m_whole;
    std::deque<uint32_t> m_receipts;
};

}  // namespace KcpLink
