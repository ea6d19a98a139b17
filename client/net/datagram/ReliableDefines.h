// The numbers that the parts of the reliable datagram protocol share.
#pragma once

#include <cstddef>
#include <cstdint>

namespace KcpLink::ReliableDefines {

// Packets are numbered in a ring that leaves out its last number.
inline constexpr uint32_t SEQUENCE_COUNT = 0xFFFFFFFF;

constexpr uint32_t CalcNextSequenceNo(uint32_t sn) {
    return static_cast<uint32_t>((uint64_t{sn} + 1) % SEQUENCE_COUNT);
}
// The steps from one number forward to another.
constexpr uint32_t CalcDiffSequenceNo(uint32_t from, uint32_t to) {
    return static_cast<uint32_t>((uint64_t{to} + SEQUENCE_COUNT - from) % SEQUENCE_COUNT);
}
// Numbers more than half the ring ahead are taken as lying behind.
constexpr bool IsBehind(uint32_t sn, uint32_t other) {
    return CalcDiffSequenceNo(other, sn) > SEQUENCE_COUNT / 2;
}

// How much fits into one datagram without it being cut up on its way.
struct Sizes {
    size_t mssSize;          // commands end at most this many bytes after the conversation id
    size_t stopIndex;        // early copies are added while the datagram stays below this
    size_t maxPacketLength;  // payload of one packet
};
inline constexpr Sizes IPV4_SIZES = {538, 554, 521};
inline constexpr Sizes IPV6_SIZES = {1222, 1238, 1205};

// Opens every datagram, after the conversation id.
struct DatagramHead {
    uint32_t ts = 0;   // the sender's clock
    uint32_t una = 0;  // the packet that it expects next: all before it have arrived
    uint16_t wnd = 0;  // packets that it may have under way
};
inline constexpr size_t HEAD_SIZE = 10;

inline constexpr uint8_t PUSH = 2;  // sn, length, payload
inline constexpr uint8_t ACK = 3;   // sn, ts of the datagram that brought it

inline constexpr size_t CONVERSATION_SIZE = 8;
inline constexpr size_t TRAILER_SIZE = 2;

}  // namespace KcpLink::ReliableDefines
