#include "base/Text.h"

namespace hc {

std::string_view Trim(std::string_view text) {
    constexpr std::string_view kWhite = " \t\r\n\f\v";
    const size_t first = text.find_first_not_of(kWhite);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(kWhite) - first + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    return Split(text, std::string_view(&separator, 1));
}

std::vector<std::string_view> Split(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> pieces;
    size_t start = 0;
    for (size_t at; !separator.empty() && (at = text.find(separator, start)) != std::string_view::npos;
         start = at + separator.size()) {
        pieces.push_back(text.substr(start, at - start));
    }
    pieces.push_back(text.substr(start));
    return pieces;
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) {
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
    }
    return lower;
}

std::string ToUpper(std::string_view text) {
    std::string upper(text);
    for (char& letter : upper) {
        if (letter >= 'a' && letter <= 'z') letter += 'A' - 'a';
    }
    return upper;
}

std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with) {
    std::string out;
    size_t start = 0;
    for (size_t at; !what.empty() && (at = text.find(what, start)) != std::string_view::npos;
         start = at + what.size()) {
        out += text.substr(start, at - start);
        out += with;
    }
    out += text.substr(start);
    return out;
}

}  // namespace hc
