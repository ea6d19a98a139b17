/*
 * Looks up the texts that players read, filters words, and converts between strings and numbers,
 * lists or vectors. Lookups go through the language tables and turn written line breaks into real
 * ones. Error messages try several sources, from the most specific to a general one. The word
 * filter is filled from the mask word table when it is first needed, and the list and vector
 * readers share one splitting helper.
 */
#include "client/common/Texts.h"

#include <algorithm>
#include <map>
#include <regex>
#include <utility>

#include "base/Clock.h"
#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/PlainNumber.h"
#include "base/Text.h"
#include "client/common/DirtyWordFilter.h"
#include "client/common/ErrorMessage.h"
#include "client/common/GameLanguageTextManager.h"
#include "client/common/MaskWordConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/text/Utf8.h"

namespace hc {

namespace {

// The tables hold a line break as two characters, a backslash and an "n", because a real one would
// end the table's line.
std::string WithLineBreaks(std::string_view text) {
    return ReplaceAll(text, "\\n", "\n");
}

class TableWordFilter : public Singleton<TableWordFilter> {
public:
    TableWordFilter() {
        // The table is read only in this constructor, so it must be loaded before the filter is
        // first used. Words read later don't reach an existing filter.
        if (const auto* table = ConfigManager::GetConfig<MaskWordConfig>(); table && !table->allMaskWord.empty()) {
            filter.load(table->allMaskWord);
        } else {
            Debug::LogError("屏蔽字配置存在问题，请查看maskWord.txt");
        }
    }

    DirtyWordFilter filter;
};

// Logs the codes of errors that players read. A script may look up a text in every frame, so a code is logged again
// only after a pause.
struct ErrorCodeLog : Singleton<ErrorCodeLog> {
    std::map<msg::ErrorID, double> lookUps;  // when each code was last looked up, in Clock::Seconds()

    void Add(msg::ErrorID code) {
        constexpr double kPause = 1;
        const double now = Clock::Seconds();
        const auto [last, isNew] = lookUps.try_emplace(code, now);
        // Each lookup moves the time, even one that isn't logged, so the pause counts from the
        // last lookup. With lookups at 10.0, 10.6 and 11.2, only the first is logged, and one at
        // 12.5 is logged again. A code looked up in every frame is thus logged once.
        const double pause = now - std::exchange(last->second, now);
        if (!isNew && pause < kPause) return;
        const std::string_view name = EnumName(code);
        Debug::LogFormat("The text for result {0} is looked up: {1} (0 is SUCCESS).", static_cast<int32_t>(code),
                         name.empty() ? "unknown here" : name);
    }
};

template <class Reader>
auto NumberList(std::string_view text, char separator, Reader read) {
    std::vector<decltype(read(text))> numbers;
    // An empty text means no numbers, so `read` is never given an empty piece for it.
    if (text.empty()) return numbers;
    for (const std::string_view piece : Split(text, separator)) numbers.push_back(read(piece));
    return numbers;
}

}  // namespace

std::string CommonFunction::GetConstString(std::string_view key) {
    const auto* table = ConfigManager::Instance().TryGetConfig<LanguageConfig>();
    // Without a loaded table the key itself is returned. GetErrorMessage relies on this to tell a
    // missing text from a real one.
    return WithLineBreaks(table ? table->GetInfoByName(key) : std::string(key));
}

std::string CommonFunction::GetLanguageTextString(std::string_view key) {
    return WithLineBreaks(GameLanguageTextManager::Instance().GetInfoByName(key));
}

std::string CommonFunction::GetLanguageAtlas() {
    return GameLanguageTextManager::GetLanguageAtlas();
}

std::string CommonFunction::GetErrorMessage(msg::ErrorID code) {
    if (code != msg::ErrorID::SUCCESS) ErrorCodeLog::Instance().Add(code);
    // A fixed message wins over the tables. After that, a text that equals the code's name counts
    // as missing.
    const std::string fixed = ErrorMessage::GetMessage(code);
    if (!fixed.empty()) return fixed;
    const std::string name = EnumText(code);
    const std::string text = GetConstString(name);
    if (text != name) return Format(text, code);
    // Most codes have no text of their own, and a newer server may send codes that this client doesn't know. They share
    // a general text that contains the code's number. Until the texts are loaded, the code's name is returned.
    constexpr std::string_view kAnyCode = "ERROR_WITH_CODE";
    const std::string words = GetConstString(kAnyCode);
    return words == kAnyCode ? name : Format(words, static_cast<int32_t>(code));
}

DirtyWordFilter& CommonFunction::dirtyWordFilter() {
    return TableWordFilter::Instance().filter;
}

std::string CommonFunction::FilterDirtyWordFilter(std::string_view text, bool extended) {
    // Joining the lines first lets the filter see a word that was broken across two of them. The
    // result is therefore a single line.
    const std::string line = ReplaceAll(text, "\n", "");
    return extended ? dirtyWordFilter().DirtyWordErasesEx(line) : dirtyWordFilter().DirtyWordErases(line);
}

std::string CommonFunction::GetQualityString(std::string_view text) {
    if (text.size() < 4) throw RangeError(Format("\"{0}\" is too short for a quality.", text));
    return ToUpper(text.substr(0, 4));
}

std::string CommonFunction::GetQualitySymbolString(std::string_view text) {
    // Skips the four characters that GetQualityString takes and the one after them: "rare_S" has
    // the quality "RARE" and the symbol "s". A text of five characters or fewer has no symbol.
    return text.size() < 6 ? std::string() : ToLower(text.substr(5));
}

std::vector<std::string> CommonFunction::SplitLines(std::string_view text) {
    // A Windows line end becomes two breaks, "a\r\nb" turning into "a\n\nb", so callers must cope
    // with empty lines.
    const std::string alike = ReplaceAll(text, "\r", "\n");
    const std::vector<std::string_view> lines = Split(alike, '\n');
    return {lines.begin(), lines.end()};
}

std::vector<uint32_t> CommonFunction::GetDigits(uint32_t number, uint32_t count) {
    constexpr uint32_t kMostDigits = 1000;
    if (count > kMostDigits) throw RangeError(Format("{0} are too many digits.", count));
    std::vector<uint32_t> digits;
    // Digits come lowest first, padded with zeros up to `count`: 305 with count 5 gives 5, 0, 3,
    // 0, 0. The loop body runs before the test, so 0 still gives one digit.
    do {
        digits.push_back(number % 10);
        number /= 10;
    } while (number > 0 || digits.size() < count);
    return digits;
}

bool CommonFunction::isEmail(std::string_view text) {
    static const std::regex kPattern(
        R"(^([a-zA-Z0-9_\-\.!#$%&'*+/=?^`{|}~]+)@((\[[0-9]{1,3}\.[0-9]{1,3}\.[0-9]{1,3}\.)|)"
        R"((([a-zA-Z0-9\-]+\.)+))([a-zA-Z]{2,63}|[0-9]{1,3})(\]?)$)");
    // The regex matcher recurses once per character, so long texts could overflow the stack. No email address is longer
    // than `kLongest`.
    constexpr size_t kLongest = 320;
    // The size is tested first, so the matcher never starts on a longer text.
    return text.size() <= kLongest && std::regex_match(text.begin(), text.end(), kPattern);
}

int32_t GameUtils::GetStringLength(std::string_view text) {
    int32_t units = 0;
    // Counts UTF-16 units instead of bytes: a character above 0xFFFF needs two, so "a" followed by
    // an emoji such as U+1F600 has length 3. ReadCharacter moves `offset` forward, which ends the
    // loop.
    for (size_t offset = 0; offset < text.size();) units += ReadCharacter(text, offset) > 0xFFFF ? 2 : 1;
    return units;
}

bool GameUtils::CheckStringInvalid(std::string_view text) {
    return text.empty() || text == "0";
}

float GameUtils::String2Float(std::string_view text) {
    return ParseOr<float>(PlainNumber(text));
}

std::vector<float> GameUtils::String2FloatList(std::string_view text, char separator) {
    return NumberList(text, separator, [](std::string_view piece) { return ParseStrict<float>(PlainNumber(piece)); });
}

std::vector<int32_t> GameUtils::String2IntList(std::string_view text, char separator) {
    return NumberList(text, separator, ParseStrict<int32_t>);
}

Vector2 GameUtils::String2Vector2(std::string_view text, char separator) {
    const std::vector<float> numbers = String2FloatList(text, separator);
    // Only exactly two numbers make a vector. With ',' as separator, "1,2,3" gives the default
    // vector, as "1" does.
    return numbers.size() == 2 ? Vector2{numbers[0], numbers[1]} : Vector2();
}

Vector3 GameUtils::String2Vector3(std::string_view text, char separator) {
    const std::vector<float> numbers = String2FloatList(text, separator);
    return numbers.size() == 3 ? Vector3{numbers[0], numbers[1], numbers[2]} : Vector3();
}

std::string GameUtils::Vector22String(Vector2 vector, char separator) {
    // Keeps three decimals, so finer detail is lost when String2Vector2 reads the text back. That
    // needs the same separator, which must not be a character that occurs in numbers, such as '.'.
    return Format("{0:f3}{1}{2:f3}", vector.x, separator, vector.y);
}

std::string GameUtils::Vector32String(const Vector3& vector, char separator) {
    return Format("{0:f3}{1}{2:f3}{3}{4:f3}", vector.x, separator, vector.y, separator, vector.z);
}

}  // namespace hc
