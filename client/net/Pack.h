// One packet: a header, a message as its body, and a checksum as its trailer. Streams and datagrams have different
// headers (sizes in bytes):
//
//     PackTCP, 24 bytes     type word 4, server 4, message id 4, length of the body 4, account 8
//                           type word: sequence number in bits 4 to 29, bit 31 for an obfuscated body
//     PackUDP, 8 bytes      bit 0 for an obfuscated body, then length (23 bits), sequence number (24), message id (16)
//
// All numbers are little-endian. The trailer is the CRC-16/ARC of header and body, as they are sent.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/Clock.h"
#include "client/net/CBuffer.h"
#include "schema/Namespaces.h"
#include "schema/codec/Codec.h"
#include "schema/ids/MsgID.h"

namespace hc {

class Pack {
public:
    virtual ~Pack() = default;

    msg::MsgID MessageID{};
    uint32_t Length = 0;  // bytes in the body
    // Id of the server that sent the packet, or to which the client sends it. The header contains 0 instead in the
    // handshake, and in requests of scripts, which go to the server that the handshake named.
    uint32_t Src = 0;
    uint16_t CrcValue = 0;
    double arrivedAt = Clock::Seconds();  // when its first bytes arrived, even if it is handled much later

    // The leading :: is necessary, because there is also a namespace hc::ClientGame.
    ::ClientGame::CBuffer HeaderBuffer;
    ::ClientGame::CBuffer BodyBuffer;
    ::ClientGame::CBuffer EndBuffer{2};

    // Moves the bytes that this packet still lacks from the front of `bytes` into the packet. Returns true once the
    // packet is complete.
    bool FillPack(std::string_view& bytes);
    // Returns header and body, without the trailer.
    std::string Assembly() const { return HeaderBuffer.GetByteBuffer() + BodyBuffer.GetByteBuffer(); }
    // Parses the body as a T. Throws FormatError if the body is malformed.
    template <class T>
    T Deserialize() const {
        return Decode<T>(BodyBuffer.GetByteBuffer());
    }

    virtual bool IsEncrypted() const = 0;
    virtual void SetEncrypted() = 0;
    virtual void SetDecrypted() = 0;

protected:
    explicit Pack(size_t headerLength) : HeaderBuffer(headerLength) {}
    Pack(size_t headerLength, msg::MsgID id, uint32_t length)
        : MessageID(id), Length(length), HeaderBuffer(headerLength) {}

private:
    virtual void ParseHeader(std::string_view header) = 0;
};

using PackPtr = std::shared_ptr<Pack>;

class PackTCP : public Pack {
public:
    static constexpr size_t HeaderLength = 24;

    PackTCP() : Pack(HeaderLength) {}
    PackTCP(uint32_t type, msg::MsgID id, uint32_t length, uint64_t accountID);

    uint32_t Type = 0;
    uint64_t AccountID = 0;

    bool IsEncrypted() const override { return Type & ENCRYPTED; }
    // Marks the packet as obfuscated, and writes its header again, now with the current `Src`. Without this call, the
    // header of a new packet contains 0 as the server id.
    void SetEncrypted() override;
    void SetDecrypted() override { Type &= ~ENCRYPTED; }

private:
    static constexpr uint32_t ENCRYPTED = 1u << 31;

    void AssemblyHeader();
    void ParseHeader(std::string_view header) override;
};

class PackUDP : public Pack {
public:
    static constexpr size_t HeaderLength = 8;

    PackUDP() : Pack(HeaderLength) {}
    // Throws ArgumentError if `id` or `length` doesn't fit into the header.
    PackUDP(uint32_t sequence, msg::MsgID id, uint32_t length);

    uint32_t sn = 0;
    bool encrypted = false;

    bool IsEncrypted() const override { return encrypted; }
    void SetEncrypted() override;
    void SetDecrypted() override;

private:
    void AssemblyHeader();
    void ParseHeader(std::string_view header) override;
};

}  // namespace hc
