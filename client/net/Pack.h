// One packet: a header, a message as its body, and a check sum as its trailer. Streams and datagrams have headers of
// their own:
//
//     PackTCP, 24 bytes     type word 4, server 4, message id 4, length of the body 4, account 8
//                           type word: sequence number in bits 4 to 29, bit 31 for an enciphered body
//     PackUDP, 8 bytes      bit 0 for an enciphered body, then length (23 bits), sequence number (24), message id (16)
//
// All numbers are little-endian. The trailer is the CRC-16/ARC of everything before it, as it was sent.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "client/net/CBuffer.h"
#include "schema/Namespaces.h"
#include "schema/codec/Codec.h"
#include "schema/ids/MsgID.h"

namespace hc {

class Pack {
public:
    virtual ~Pack() = default;

    msg::MsgID MessageID{};
    uint32_t Length = 0;  // of the body
    uint32_t Src = 0;     // the server that it goes to
    uint16_t CrcValue = 0;

    ClientGame::CBuffer HeaderBuffer;
    ClientGame::CBuffer BodyBuffer;
    ClientGame::CBuffer EndBuffer{2};

    // Takes its part off the front of what was received. True when the packet is complete.
    bool FillPack(std::string_view& bytes);
    // Header and body.
    std::string Assembly() const { return HeaderBuffer.GetByteBuffer() + BodyBuffer.GetByteBuffer(); }
    // The message that it carries. Throws FormatError on a broken body.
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
    // Writes the header again. Only so does the server's id get into it: packets in the clear carry none.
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
    // Throws ArgumentError when the header has no room for the id or the length.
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
