/*
 * Fills packets piece by piece from incoming bytes, and converts between their fields and the two
 * header layouts. FillPack() takes header, body and trailer in that order, and needs ParseHeader()
 * in between, because only the header tells how long the body is. For new packets,
 * AssemblyHeader() turns the fields into header bytes, so changing a field alone doesn't change
 * what Assembly() returns.
 */
#include "client/net/Pack.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/LittleEndian.h"

namespace hc {

// Can be continued with later bytes. If Length is 5, a PackTCP takes 24 + 5 + 2 = 31 bytes, so 9
// of 40 bytes stay in `bytes`.
bool Pack::FillPack(std::string_view& bytes) {
    if (!HeaderBuffer.IsFull()) {
        HeaderBuffer.Fill(bytes);
        if (!HeaderBuffer.IsFull()) return false;
        ParseHeader(HeaderBuffer.GetByteBuffer());
        BodyBuffer.Reset(Length);
    }
    BodyBuffer.Fill(bytes);
    if (!BodyBuffer.IsFull()) return false;
    EndBuffer.Fill(bytes);
    if (!EndBuffer.IsFull()) return false;
    CrcValue = ReadLittleEndian<uint16_t>(EndBuffer.GetByteBuffer());
    return true;
}

PackTCP::PackTCP(uint32_t type, msg::MsgID id, uint32_t length, uint64_t accountID)
    : Pack(HeaderLength, id, length), Type(type), AccountID(accountID) {
    AssemblyHeader();
}

void PackTCP::SetEncrypted() {
    Type |= ENCRYPTED;
    AssemblyHeader();
}

// Order and widths must match the offsets in ParseHeader(): 0, 4, 8, 12 and 16.
void PackTCP::AssemblyHeader() {
    std::string header;
    AppendLittleEndian(header, Type);
    AppendLittleEndian(header, Src);
    AppendLittleEndian(header, static_cast<uint32_t>(MessageID));
    AppendLittleEndian(header, Length);
    AppendLittleEndian(header, AccountID);
    HeaderBuffer.Assign(std::move(header));
}

void PackTCP::ParseHeader(std::string_view header) {
    Type = ReadLittleEndian<uint32_t>(header);
    Src = ReadLittleEndian<uint32_t>(header, 4);
    MessageID = static_cast<msg::MsgID>(ReadLittleEndian<uint32_t>(header, 8));
    Length = ReadLittleEndian<uint32_t>(header, 12);
    AccountID = ReadLittleEndian<uint64_t>(header, 16);
}

PackUDP::PackUDP(uint32_t sequence, msg::MsgID id, uint32_t length) : Pack(HeaderLength, id, length), sn(sequence) {
    constexpr std::string_view outOfRange = "PackUDP assemble failed: {0} {1} is out of range.";
    // A wrong length would make the receiver misread all later packets, and a wrong id would make it misread this
    // packet.
    if (length >= 1u << 23) throw ArgumentError(Format(outOfRange, "length", length));
    if (static_cast<uint32_t>(id) >= 1u << 16) {
        throw ArgumentError(Format(outOfRange, "MessageID", static_cast<uint32_t>(id)));
    }
    // A sequence number that is too large only wraps, so logging it is enough.
    if (sequence >= 1u << 24) Debug::LogErrorFormat(outOfRange, "sn", sequence);
    AssemblyHeader();
}

void PackUDP::SetEncrypted() {
    encrypted = true;
    AssemblyHeader();
}

// Unlike PackTCP, this also rewrites the header bytes. The trailer covers the header as sent, so
// compute the checksum before this call.
void PackUDP::SetDecrypted() {
    encrypted = false;
    AssemblyHeader();
}

void PackUDP::AssemblyHeader() {
    const uint64_t word = uint64_t{encrypted} | uint64_t{Length} << 1 | uint64_t{sn & 0xFFFFFF} << 24 |
                          static_cast<uint64_t>(MessageID) << 48;
    std::string header;
    AppendLittleEndian(header, word);
    HeaderBuffer.Assign(std::move(header));
}

void PackUDP::ParseHeader(std::string_view header) {
    const auto word = ReadLittleEndian<uint64_t>(header);
    encrypted = word & 1;
    Length = word >> 1 & 0x7FFFFF;
    sn = word >> 24 & 0xFFFFFF;
    MessageID = static_cast<msg::MsgID>(word >> 48);
}

}  // namespace hc
