#include "base/PlainNumber.h"

#include "base/Text.h"

namespace hc {

std::string PlainNumber(std::string_view text) {
    const std::string bare = ReplaceAll(ReplaceAll(text, "¤", ""), ",", "");
    const std::string_view number = Trim(bare);
    if (number.starts_with('(') && number.ends_with(')')) return "-" + std::string(number.substr(1, number.size() - 2));
    if (number.ends_with('-') || number.ends_with('+')) {
        return number.back() + std::string(number.substr(0, number.size() - 1));
    }
    return bare;
}

}  // namespace hc
