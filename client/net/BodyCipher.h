// Obfuscates the bodies of packets by XOR with a key, which the server hands out at login or with a match. This is not
// encryption. Applying the XOR twice restores the body. The key is applied to whole 32-bit words, and its low byte to
// each of the last one to three bytes. The receiving thread may use the cipher while the key is being set.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>

namespace hc {

enum class EncryptType {
    NOT_ENCRYPT,
    WHOLE_ENCRYPT,
    HEAD_ENCRYPT,  // XORs the first `maxLength` bytes with the whole key, and the rest with its low byte
    TAIL_ENCRYPT,  // same as HEAD_ENCRYPT, because servers treat it so
};

class BodyCipher {
public:
    void setEncrypt(EncryptType type, uint32_t maxLength, uint32_t key);
    void setSecretKey(uint32_t key) { m_secretKey = key; }
    void disableEncrypt() { m_encryptType = EncryptType::NOT_ENCRYPT; }

    // Applies the XOR to `body`. Returns false and leaves `body` unchanged if the cipher is off.
    bool enDecrypt(std::string& body) const;

private:
    std::atomic<EncryptType> m_encryptType = EncryptType::WHOLE_ENCRYPT;
    std::atomic<uint32_t> m_maxEncryptLen = 100;
    std::atomic<uint32_t> m_secretKey = 0;
};

}  // namespace hc
