// The cipher of the packages that a build without version check starts from: DES in CBC mode with PKCS#7 padding. It
// keeps the curious from reading scripts and tables, and no more than that.
//
// Key and vector belong to an installation. They come from the environment's HALFCOURT_PACKAGE_KEY, as 16 and 32
// hexadecimal digits with a colon between them; there are none unless it is set.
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
    std::string IV;   // its first 8 bytes count

    // All of these log what goes wrong, and then give none, or write nothing.
    std::optional<std::string> DESEncrypt(std::string_view bytes) const;
    std::optional<std::string> DESDecrypt(std::string_view bytes) const;
    std::optional<std::string> DESDecryptFile(const std::filesystem::path& input) const;
    void DESEncrypt(const std::filesystem::path& input, const std::filesystem::path& output) const;
    void DESDecrypt(const std::filesystem::path& input, const std::filesystem::path& output) const;
};

}  // namespace CryptographyHelper
