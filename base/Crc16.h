// CRC-16/ARC, the checksum at the end of packets and datagrams, and of the data that clients compare during a match:
//
//     Crc16 crc;
//     crc.Update("123456789");
//     crc.Checksum();  // 0xBB3D
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace hc {

class Crc16 {
public:
    void Update(std::string_view bytes) {
        for (const char byte : bytes) {
            m_checksum =
                static_cast<uint16_t>(TABLE[(m_checksum ^ static_cast<uint8_t>(byte)) & 0xFF] ^ m_checksum >> 8);
        }
    }
    void Reset() { m_checksum = 0; }
    uint16_t Checksum() const { return m_checksum; }

    static uint16_t Of(std::string_view bytes) {
        Crc16 crc;
        crc.Update(bytes);
        return crc.Checksum();
    }

private:
    // The checksum of each possible byte. 0xA001 is the polynomial 0x8005 with its bits reversed.
    static constexpr std::array<uint16_t, 256> TABLE = [] {
        std::array<uint16_t, 256> table{};
        for (uint32_t i = 0; i < table.size(); ++i) {
            uint32_t rest = i;
            for (int bit = 0; bit < 8; ++bit) rest = rest & 1 ? rest >> 1 ^ 0xA001 : rest >> 1;
            table[i] = static_cast<uint16_t>(rest);
        }
        return table;
    }();

    uint16_t m_checksum = 0;
};

}  // namespace hc
