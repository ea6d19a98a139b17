/*
 * Replaces slashes, backslashes and control characters one for one: "a/b\c" becomes "a_b_c".
 */
#include "client/session/match/FileNames.h"

#include <algorithm>

namespace hc {

std::string FileNamePart(std::string_view id) {
    // Without the cast, bytes from 0x80 up would be negative where char is signed, and UTF-8
    // letters would be replaced.
    const auto isUnsafe = [](char c) { return c == '/' || c == '\\' || static_cast<unsigned char>(c) < ' '; };
    std::string part(id);
    std::replace_if(part.begin(), part.end(), isUnsafe, '_');
    return part;
}

}  // namespace hc
