/*
 * Encrypts and decrypts data with DES in CBC mode, using a key and a vector from an environment
 * variable. The public methods all lead to Run(); those for files get there through RunOnFile(),
 * which reads the whole input. Failures are logged where they occur and passed on as nullopt. The
 * two methods that write a file through Save() return nothing, so their callers learn of a failure
 * only from the log.
 */
#include "client/resources/format/CryptographyHelper.h"

#include <openssl/evp.h>

#include <charconv>
#include <cstdlib>
#include <memory>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/Text.h"

namespace CryptographyHelper {

using namespace hc;

namespace {

constexpr size_t kBlock = 8;
enum class Way { Decrypt, Encrypt };

// Converts pairs of hexadecimal digits to bytes. Returns "" if the text has anything else.
std::string BytesOfHex(std::string_view digits) {
    std::string bytes(digits.size() / 2, '\0');
    for (size_t i = 0; i < bytes.size(); ++i) {
        const char* const pair = digits.data() + 2 * i;
        uint8_t byte = 0;
        // "1f" becomes 31. For "1g", the conversion stops after one digit, so the pointer isn't at
        // the end of the pair.
        if (std::from_chars(pair, pair + 2, byte, 16).ptr != pair + 2) return {};
        bytes[i] = static_cast<char>(byte);
    }
    return digits.size() % 2 == 0 ? bytes : std::string();
}

const uint8_t* Unsigned(std::string_view bytes) {
    return reinterpret_cast<const uint8_t*>(bytes.data());
}

// Uses triple DES with three equal keys, which gives the same result as DES. For DES itself, OpenSSL would need its
// legacy provider.
std::optional<std::string> Run(const DES& des, Way way, std::string_view input) {
    // Also catches a malformed setting, which leaves the key or the vector empty. The vector may
    // be longer than a block, as the cipher reads only its first 8 bytes.
    if (des.Key.size() != kBlock || des.IV.size() < kBlock) {
        Debug::LogErrorFormat("The packages' key is not set: {0} wants KEY:VECTOR.", DES::kSetting);
        return std::nullopt;
    }
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    const std::string key = des.Key + des.Key + des.Key;
    // Padding adds 1 to 8 bytes when encrypting: 13 bytes become 16, and 16 become 24. One extra
    // block is therefore enough.
    std::string output(input.size() + kBlock, '\0');
    auto* const to = reinterpret_cast<uint8_t*>(output.data());
    int size = 0;
    int last = 0;
    // The final step writes behind the output of the update. When decrypting, it fails if the
    // input isn't made of whole blocks or the padding is malformed.
    if (EVP_CipherInit(cipher.get(), EVP_des_ede3_cbc(), Unsigned(key), Unsigned(des.IV), way == Way::Encrypt) != 1 ||
        EVP_CipherUpdate(cipher.get(), to, &size, Unsigned(input), static_cast<int>(input.size())) != 1 ||
        EVP_CipherFinal(cipher.get(), to + size, &last) != 1) {
        Debug::LogError("The package can't be decrypted: it is damaged, or the key is wrong.");
        return std::nullopt;
    }
    // Cuts off the unused rest. When 16 bytes are decrypted to 13, the update gives 8 and the
    // final step 5, so 11 of the 24 bytes are dropped.
    output.resize(size + last);
    return output;
}

std::optional<std::string> RunOnFile(const DES& des, Way way, const std::filesystem::path& input) {
    const std::optional<std::string> bytes = ReadFile(input);
    if (!bytes) Debug::LogErrorFormat("File Error, Read Legth Error！！！ {0}", input.string());
    return bytes ? Run(des, way, *bytes) : std::nullopt;
}

void Save(const std::optional<std::string>& bytes, const std::filesystem::path& output) {
    try {
        // Without a result, an existing output file stays as it is.
        if (bytes) ReplaceFile(output, *bytes);
    } catch (const Error& error) {
        Debug::LogError(error.what());
    }
}

}  // namespace

DES::DES() {
    const char* const setting = std::getenv(kSetting);
    const auto parts = Split(setting ? setting : "", ':');
    // Leaves the key and the vector empty without logging anything. Run() reports it when the
    // object is used.
    if (parts.size() != 2) return;
    Key = BytesOfHex(parts[0]);
    IV = BytesOfHex(parts[1]);
}

std::optional<std::string> DES::DESEncrypt(std::string_view bytes) const {
    return Run(*this, Way::Encrypt, bytes);
}

std::optional<std::string> DES::DESDecrypt(std::string_view bytes) const {
    return Run(*this, Way::Decrypt, bytes);
}

std::optional<std::string> DES::DESDecryptFile(const std::filesystem::path& input) const {
    return RunOnFile(*this, Way::Decrypt, input);
}

void DES::DESEncrypt(const std::filesystem::path& input, const std::filesystem::path& output) const {
    Save(RunOnFile(*this, Way::Encrypt, input), output);
}

void DES::DESDecrypt(const std::filesystem::path& input, const std::filesystem::path& output) const {
    Save(DESDecryptFile(input), output);
}

}  // namespace CryptographyHelper
