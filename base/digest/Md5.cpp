#include "base/digest/Md5.h"

#include <openssl/evp.h>

#include <array>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc {

std::string Md5Text(std::string_view content) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest{};
    unsigned int size = 0;
    if (EVP_Digest(content.data(), content.size(), digest.data(), &size, EVP_md5(), nullptr) != 1) {
        throw Error("MD5 is not available.");
    }
    std::string text;
    for (unsigned int i = 0; i < size; ++i) text += Format("{0:x2}", digest[i]);
    return text;
}

}  // namespace hc
