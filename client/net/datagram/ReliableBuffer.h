// What one side of a reliable conversation has under way: the packets that it sent until they are acknowledged, the
// packets that arrived until all before them did, and the acknowledgements that it owes.
//
// Bytes to send are cut into numbered packets, and small ones are joined while they wait. A packet that isn't
// acknowledged in time goes out again; and whenever new data is sent, the newest packets under way ride along once
// more, since waiting for a time-out would hold up the match for longer than the few bytes are worth.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/net/datagram/ReliableDefines.h"
#include "client/net/datagram/ReliableRingBuffer.h"
#include "client/net/datagram/ReliableRtoCalc.h"

namespace KcpLink {

class ReliableFlusher;

class ReliableBuffer {
public:
    // At most `maxWindowSize` packets are under way in each direction; both sides begin with a quarter of that.
    ReliableBuffer(uint16_t maxWindowSize, size_t maxPacketLength);

    void Put(std::string_view bytes);
    // Sends what is due, with up to `redundant` early copies.
    void Update(uint32_t tick, ReliableFlusher& flusher, size_t redundant);
    // Reads a datagram without its conversation id and trailer.
    void Input(uint32_t tick, std::string_view datagram);
    // The payload of the next packet in order, once it is there.
    std::optional<std::string> Get();
    // About how many bytes the other side has not confirmed yet; 0 only when it has all.
    size_t unconfirmed() const { return m_putBuffer.size() + m_sendBuffer.Count() * m_maxPacketLength; }

private:
    struct SendData {
        uint32_t sn = 0;
        uint32_t resent = 0;    // times sent
        uint32_t resendts = 0;  // when it is due again
        uint32_t rto = 0;       // time-out of the last attempt
        bool ack = false;       // arrived, but one before it did not
        std::string data;
    };
    struct RecvData {
        bool available = false;
        std::string data;
    };
    struct Ack {
        uint32_t sn = 0;
        uint32_t ts = 0;
    };

    void PutSendBuffer();
    void SendAcks(ReliableFlusher& flusher);
    void Send(SendData& packet, uint32_t tick, ReliableFlusher& flusher);

    bool ReadCommands(uint32_t tick, uint32_t ts, std::string_view commands);
    void HandleUna(uint32_t una);
    void HandleAck(uint32_t tick, uint32_t sn, uint32_t ts);
    void HandlePush(uint32_t sn, uint32_t ts, std::string_view payload);
    void PutAck(uint32_t sn, uint32_t ts);
    void ShortenTimeouts();
    void PopSent();

    const uint16_t m_maxWindowSize;
    const size_t m_maxPacketLength;

    uint16_t m_sendWindowSize;
    uint32_t m_sendEarliestSn = 0;
    uint32_t m_sendNextSn = 0;
    std::string m_putBuffer;                    // waits for room in the window
    ReliableRingBuffer<SendData> m_sendBuffer;  // from m_sendEarliestSn on
    std::vector<size_t> m_redundants;           // places in it, for early copies
    ReliableRtoCalc m_rtoCalc;

    uint16_t m_recvWindowSize;
    uint32_t m_recvEarliestSn = 0;
    ReliableRingBuffer<RecvData> m_recvBuffer;  // from m_recvEarliestSn on, with gaps
    ReliableRingBuffer<Ack> m_ackQueue;
};

}  // namespace KcpLink
