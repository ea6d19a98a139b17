/*
 * Builds the parts of file names: a formatted local time and a cleaned id.
 */
#include "client/session/FileNames.h"

#include <algorithm>

namespace hc {

std::string LocalTimeText(std::time_t time, const char* pattern) {
    std::tm local{};
    localtime_r(&time, &local);
    char text[64];
    // strftime returns 0 if the text doesn't fit, which gives an empty string.
    return std::string(text, std::strftime(text, sizeof text, pattern, &local));
}

std::string FileNamePart(std::string_view id) {
    // Without the cast, bytes above 127 would count as control characters wherever char is signed.
    const auto isUnsafe = [](char c) { return c == '/' || c == '\\' || static_cast<unsigned char>(c) < ' '; };
    std::string part(id);
    std::replace_if(part.begin(), part.end(), isUnsafe, '_');
    return part;
}

}  // namespace hc
