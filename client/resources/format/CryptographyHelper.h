// Encryption for the packages that the game loads when it starts without the version check: DES in CBC mode with
// PKCS#7 padding. It only prevents a casual look at scripts and tables.
//
// Each installation has its own key and initialisation vector. They are set in the environment variable
// HALFCOURT_PACKAGE_KEY, as 16 and 32 hexadecimal digits with a colon between them. Without it, nothing can be
// encrypted or decrypted.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "base/Singleton.h"

namespace CryptographyHelper {

class DES : public hc::Singleton<DES> {
public:
    static constexpr const char* kSetting = "HALFCOURT_PACKAGE_KEY";

    DES();

    std::string Key;  // 8 bytes
    std::string IV;   // initialisation vector; only its first 8 bytes are used

    // If one of these functions fails, it logs the error, and returns nullopt or writes no file.
    std::optional<std::string> DESEncrypt(std::string_view bytes) const;
    std::optional<std::string> DESDecrypt(std::string_view bytes) const;
    std::optional<std::string> DESDecryptFile(const std::filesystem::path& input) const;
    void DESEncrypt(const std::filesystem::path& input, const std::filesystem::path& output) const;
    void DESDecrypt(const std::filesystem::path& input, const std::filesystem::path& output) const;
};

}  // namespace CryptographyHelper
