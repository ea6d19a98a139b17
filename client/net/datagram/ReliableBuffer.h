// The state of one side of a reliable conversation: sent packets until they are acknowledged, received packets until
// all earlier ones have arrived, and acknowledgements that are still to be sent.
//
// Bytes to send are cut into numbered packets, and small ones are joined while they wait. A packet that isn't
// acknowledged in time is sent again. Whenever new data is sent, the newest unacknowledged packets are sent again with
// it, before their time-out: the few extra bytes cost less than the delay that a time-out would cause in the match.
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
    // At most `maxWindowSize` packets are in flight in each direction. Both directions start with a quarter of this.
    ReliableBuffer(uint16_t maxWindowSize, size_t maxPacketLength);

    void Put(std::string_view bytes);
    // Sends what is due. If that includes new data, also sends up to `redundant` unacknowledged packets again, before
    // their time-out.
    void Update(uint32_t tick, ReliableFlusher& flusher, size_t redundant);
    // Reads a received datagram, from which the caller has removed the conversation id and the trailer.
    void Input(uint32_t tick, std::string_view datagram);
    // Returns the payload of the next packet in order, or nullopt if it hasn't arrived.
    std::optional<std::string> Get();
    // Returns about how many bytes the other side hasn't acknowledged yet. 0 means that it has acknowledged all.
    size_t unconfirmed() const { return m_putBuffer.size() + m_sendBuffer.Count() * m_maxPacketLength; }

private:
    struct SendData {
        uint32_t sn = 0;
        uint32_t resent = 0;    // number of times sent, including the first
        uint32_t resendts = 0;  // when the packet must be sent again
        uint32_t rto = 0;       // time-out of the last attempt
        bool ack = false;       // acknowledged; kept until all earlier packets are, too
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
    std::string m_putBuffer;                    // bytes that wait for space in the window
    ReliableRingBuffer<SendData> m_sendBuffer;  // packets in flight, numbered from m_sendEarliestSn on
    // Used by Update(): indices in m_sendBuffer of the packets that it may send again before their time-out.
    std::vector<size_t> m_redundants;
    ReliableRtoCalc m_rtoCalc;

    uint16_t m_recvWindowSize;
    uint32_t m_recvEarliestSn = 0;
    ReliableRingBuffer<RecvData> m_recvBuffer;  // received packets, numbered from m_recvEarliestSn on, with gaps
    ReliableRingBuffer<Ack> m_ackQueue;
};

}  // namespace KcpLink
