#include "client/session/FileNames.h"

#include <algorithm>

namespace hc {

std::string LocalTimeText(std::time_t time, const char* pattern) {
    std::tm local{};
    localtime_r(&time, &local);
    char text[64];
    return std::string(text, std::strftime(text, sizeof text, pattern, &local));
}

std::string FileNamePart(std::string_view id) {
    const auto isUnsafe = [](char c) {
        return !((c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '.');
    };
    std::string part(id);
    std::replace_if(part.begin(), part.end(), isUnsafe, '_');
    return part;
}

}  // namespace hc
