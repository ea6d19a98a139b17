// Prints the fields of a message, given its id and its body in hexadecimal.
#include <charconv>
#include <cstdio>
#include <optional>
#include <string>
#include <string_view>

#include "base/CommandLine.h"
#include "base/EnumNames.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "schema/Bodies.h"
#include "schema/Namespaces.h"
#include "schema/codec/Codec.h"
#include "schema/codec/Print.h"
#include "schema/codec/RecordInfo.h"
#include "schema/ids/MsgID.h"

namespace {

using namespace hc;

// Succeeds only if the whole text is a number from 0 to 0x7FFFFFFF. Empty text, trailing
// characters and overflow give nullopt. The sign is checked because from_chars accepts a leading
// minus.
std::optional<int32_t> ParseHex(std::string_view text) {
    int32_t value = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value, 16);
    return error == std::errc() && stop == end && value >= 0 ? std::optional(value) : std::nullopt;
}

msg::MsgID ParseId(std::string_view text) {
    // Names take precedence; only other text is read as a number.
    if (const auto id = EnumValue<msg::MsgID>(text)) return *id;
    const bool hex = text.starts_with("0x") || text.starts_with("0X");
    // from_chars doesn't accept the prefix 0x, so it is cut off: "0x1F" gives 31, and "0x" alone
    // fails as empty text.
    const std::optional<int32_t> number = hex ? ParseHex(text.substr(2)) : ParseNumber<int32_t>(text);
    if (!number) throw FormatError(Format("There is no message id '{0}'.", text));
    // The number may match no enumerator. Dump rejects it if BodyOf finds nothing.
    return static_cast<msg::MsgID>(*number);
}

std::string ParseBody(std::string_view text) {
    std::string digits;
    for (const char c : text) {
        // Separators go before the digits are paired, so they can stand anywhere: "0A-1:F" becomes
        // "0A1F".
        if (c != ' ' && c != '-' && c != ':') digits += c;
    }
    std::string body;
    for (size_t i = 0; i < digits.size(); i += 2) {
        const auto byte = ParseHex(std::string_view(digits).substr(i, 2));
        // ParseHex would accept a single last digit, so an odd count needs its own check: "0A1"
        // fails at i = 2.
        if (!byte || i + 1 == digits.size()) throw FormatError("The body must be pairs of hexadecimal digits.");
        body += static_cast<char>(*byte);
    }
    return body;
}

// Parses and decodes before the first output, so an exception from those steps leaves nothing half
// printed.
void Dump(std::string_view id_text, std::string_view body_text) {
    const msg::MsgID id = ParseId(id_text);
    const RecordInfo* info = BodyOf(id);
    if (!info) throw MissingError(Format("The schema has no message with the id {0}.", id));
    const AnyRecord record = info->Create();
    DecodeRecord(*info, record.get(), ParseBody(body_text));
    std::printf("%s", Format("{0} ({1}): {2}\n", id, static_cast<int32_t>(id), info->name).c_str());
    std::printf("%s", PrintRecord(*info, record.get()).c_str());
}

}  // namespace

int main(int count, char** arguments) {
    constexpr std::string_view kUsage = R"(Usage: msgdump ID HEX
Prints the fields of a message.

  ID     the message's id, as a name (EnterPlatID) or a number (decimal, or hexadecimal with 0x)
  HEX    the message's body in hexadecimal; it may contain spaces, hyphens and colons
)";
    return RunProgram(count, arguments, kUsage, [](CommandLine& line) {
        const std::string_view id = line.Text();
        // Joins a body that the shell split at its spaces. Without further arguments, it stays
        // empty, which ParseBody accepts.
        std::string body;
        while (line.HasMore()) body += line.Text();
        Dump(id, body);
        return 0;
    });
}
