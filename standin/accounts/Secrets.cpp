/*
 * Gets random bytes and PBKDF2 hashes from OpenSSL, and returns tokens and hashes as lowercase
 * hexadecimal text. If OpenSSL fails, an Error is thrown, so callers never get a partly filled
 * value.
 */
#include "standin/accounts/Secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <span>

#include "base/Errors.h"

namespace hc::standin::Secrets {

namespace {

void Draw(std::span<unsigned char> bytes) {
    if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1)
        throw Error("The system can't supply random bytes.");
}

std::string Hexadecimal(std::span<const unsigned char> bytes) {
    constexpr std::string_view kDigits = "0123456789abcdef";
    std::string text;
    // The high half comes first, and zeros stay: 0x05 becomes "05".
    for (const unsigned char byte : bytes) text += {kDigits[byte >> 4], kDigits[byte & 15]};
    return text;
}

}  // namespace

uint32_t Key() {
    // A drawn 0 looks like no draw yet, so the loop simply draws again.
    uint32_t key = 0;
    while (key == 0) Draw({reinterpret_cast<unsigned char*>(&key), sizeof(key)});
    return key;
}

std::string Token() {
    std::array<unsigned char, 16> bytes;
    Draw(bytes);
    return Hexadecimal(bytes);
}

std::string Hash(std::string_view credential, std::string_view salt, int rounds) {
    std::array<unsigned char, 32> hash;
    // The salt's characters are used as they are, not decoded from hexadecimal. A hash can be
    // reproduced only with the same salt text and `rounds`.
    if (PKCS5_PBKDF2_HMAC(credential.data(), static_cast<int>(credential.size()),
                          reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()), rounds,
                          EVP_sha256(), static_cast<int>(hash.size()), hash.data()) != 1) {
        throw Error("A credential can't be hashed.");
    }
    return Hexadecimal(hash);
}

bool AreEqual(std::string_view one, std::string_view other) {
    // CRYPTO_memcmp reads one.size() bytes from both, so the sizes must be equal first.
    return one.size() == other.size() && CRYPTO_memcmp(one.data(), other.data(), one.size()) == 0;
}

}  // namespace hc::standin::Secrets
