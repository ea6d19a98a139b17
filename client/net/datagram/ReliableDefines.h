// Constants and sequence numbers of the reliable datagram protocol (RcpEx).
#pragma once

#include <cstddef>
#include <cstdint>

namespace KcpLink::ReliableDefines {

// Sequence numbers run from 0 to 0xFFFFFFFE, and then start again.
inline constexpr uint32_t SEQUENCE_COUNT = 0xFFFFFFFF;

constexpr uint32_t CalcNextSequenceNo(uint32_t sn) {
    return static_cast<uint32_t>((uint64_t{sn} + 1) % SEQUENCE_COUNT);
}
// Returns how many steps forward it is from one sequence number to another.
constexpr uint32_t CalcDiffSequenceNo(uint32_t from, uint32_t to) {
    return static_cast<uint32_t>((uint64_t{to} + SEQUENCE_COUNT - from) % SEQUENCE_COUNT);
}
// Returns whether `sn` comes before `other`. Since the numbers start again, one that is ahead by more than half of
// SEQUENCE_COUNT counts as being behind.
constexpr bool IsBehind(uint32_t sn, uint32_t other) {
    return CalcDiffSequenceNo(other, sn) > SEQUENCE_COUNT / 2;
}

// Sizes in bytes. They are small enough that a datagram isn't fragmented on its way.
struct Sizes {
    // Maximum size of a datagram's header and commands, without the conversation id.
    size_t mssSize;
    // An unacknowledged packet may be sent again early (see ReliableBuffer.h), but only if the current datagram,
    // including this packet and the conversation id, won't exceed this size.
    size_t stopIndex;
    // Maximum payload of one packet.
    size_t maxPacketLength;
};
inline constexpr Sizes IPV4_SIZES = {538, 554, 521};
inline constexpr Sizes IPV6_SIZES = {1222, 1238, 1205};

// The header of every datagram, after the conversation id.
struct DatagramHead {
    uint32_t ts = 0;   // clock of this datagram's sender, in milliseconds
    uint32_t una = 0;  // next packet that this datagram's sender expects; all earlier ones have arrived
    uint16_t wnd = 0;  // send window of this datagram's sender: how many packets it may have in flight
};
inline constexpr size_t HEAD_SIZE = 10;

// The command that carries a packet. Its fields are the packet's sn, the length of the payload, and the payload.
inline constexpr uint8_t PUSH = 2;
// The command that acknowledges a packet. Its fields are the packet's sn, and the ts of the datagram that contained it.
inline constexpr uint8_t ACK = 3;

inline constexpr size_t CONVERSATION_SIZE = 8;
inline constexpr size_t TRAILER_SIZE = 2;

}  // namespace KcpLink::ReliableDefines
