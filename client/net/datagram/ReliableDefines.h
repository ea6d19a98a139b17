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
// Returns whether `sn` comes before `other`. A number that is more than half the ring ahead counts as being behind.
constexpr bool IsBehind(uint32_t sn, uint32_t other) {
    return CalcDiffSequenceNo(other, sn) > SEQUENCE_COUNT / 2;
}

// How many bytes fit into one datagram without it being fragmented on its way.
struct Sizes {
    size_t mssSize;          // commands end at most this many bytes after the conversation id
    size_t stopIndex;        // copies of unacknowledged packets are added while the datagram is shorter than this
    size_t maxPacketLength;  // payload of one packet
};
inline constexpr Sizes IPV4_SIZES = {538, 554, 521};
inline constexpr Sizes IPV6_SIZES = {1222, 1238, 1205};

// The header of every datagram, after the conversation id.
struct DatagramHead {
    uint32_t ts = 0;   // clock of this datagram's sender, in milliseconds
    uint32_t una = 0;  // next packet that this datagram's sender expects; all earlier ones have arrived
    uint16_t wnd = 0;  // how many packets this datagram's sender may have in flight
};
inline constexpr size_t HEAD_SIZE = 10;

inline constexpr uint8_t PUSH = 2;  // command that carries a packet: sn, length, payload
inline constexpr uint8_t ACK = 3;  // command that acknowledges a packet: its sn, and ts of the datagram that brought it

inline constexpr size_t CONVERSATION_SIZE = 8;
inline constexpr size_t TRAILER_SIZE = 2;

}  // namespace KcpLink::ReliableDefines
