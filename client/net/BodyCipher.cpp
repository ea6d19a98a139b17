/*
 * Applies the XOR mask in place, byte by byte, with settings that are read once per call.
 */
#include "client/net/BodyCipher.h"

#include <algorithm>

namespace hc {

void BodyCipher::setEncrypt(EncryptType type, uint32_t maxLength, uint32_t key) {
    m_encryptType = type;
    m_maxEncryptLen = maxLength;
    m_secretKey = key;
}

bool BodyCipher::enDecrypt(std::string& body) const {
    const EncryptType type = m_encryptType;
    if (type == EncryptType::NOT_ENCRYPT) return false;
    const uint32_t key = m_secretKey;
    const size_t range =
        type == EncryptType::WHOLE_ENCRYPT ? body.size() : std::min<size_t>(body.size(), m_maxEncryptLen);
    const size_t words = range / 4 * 4;
    for (size_t i = 0; i < body.size(); ++i) {
        // With key 0x44332211, a whole 10-byte body gets 11 22 33 44 twice, then 11 on each of the
        // last two bytes.
        const uint32_t mask = i < words ? key >> i % 4 * 8 : key;
        body[i] = static_cast<char>(body[i] ^ static_cast<char>(mask));
    }
    return true;
}

}  // namespace hc
