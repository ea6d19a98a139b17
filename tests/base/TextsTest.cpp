// Tests Format, the parsing of numbers, and names.
#include <gtest/gtest.h>

#include <cstdint>
#include <limits>

#include "base/EnumNames.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Name.h"
#include "base/ParseNumber.h"
#include "base/PlainNumber.h"
#include "base/Text.h"

namespace hc {
namespace {

// Right is 5, as it follows Left. Values such as 1 and 9 have no name, which the tests use.
enum class Foot { None, Left = 4, Right };
HC_ENUM_NAMES(Foot, None, Left, Right)

struct Score {
    int home, away;
    std::string ToString() const { return Format("{0}-{1}", home, away); }
};

struct Case {
    std::string text, expected;
};

TEST(Format, ReplacesPlaceholdersWithValues) {
    // An enum value without a name is shown as its number, so Foot(9) gives 9. A positive width
    // aligns to the right and a negative one to the left. Text longer than the width isn't cut:
    // 123 stays whole in a width of 2. Doubled braces stand for single ones.
    const Case cases[] = {
        {Format("{1} of {0}, {1} again", 10, 7), "7 of 10, 7 again"},
        {Format("{0} {1} {2} {3}", "text", std::string("string"), 'c', true), "text string c True"},
        {Format("{0} {1} {2}", Foot::Left, Foot(9), Score{21, 19}), "Left 9 21-19"},
        {Format("{0} {1}", uint64_t{18446744073709551615u}, int8_t{-8}), "18446744073709551615 -8"},
        {Format("{0} {1} {2}", 0.1f, 0.1, 1e10), "0.1 0.1 10000000000"},
        {Format("[{0,5}] [{0,-5}] [{0,2}] [{1,6:F1}]", 123, 2.5), "[  123] [123  ] [123] [   2.5]"},
        {Format("{{0}} {{{0}}}", 5), "{0} {5}"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(Format, FormatsNumbersAsPlaceholderSpecifies) {
    // D counts digits without the sign, so -7 with d3 becomes -007. X shows a negative number in
    // two's complement at the width of its type: an int8_t of -1 is FF. P multiplies by 100. In a
    // custom pattern, 0 forces a digit and # leaves out a zero, so 1.5 becomes 1.50 with 0.00 but
    // 1.5 with 0.##.
    const Case cases[] = {
        {Format("{0:D2}:{1:d3}:{2:D2}", 7, -7, 123), "07:-007:123"},
        {Format("{0:F2} {0:f0} {1:F3} {2:F}", 2.5, 1.25f, 3), "2.50 3 1.250 3.00"},
        // Halves are rounded away from zero, even if the type can't represent them exactly. A negative number that
        // rounds to zero has no sign.
        {Format("{0:F2} {1:F2} {2:F2} {3:F2}", 0.125, 0.285f, 1.005, -0.001), "0.13 0.29 1.01 0.00"},
        {Format("{0:X} {0:x4} {1:X8} {2:X}", 255, -16711936, int8_t{-1}), "FF 00ff FF00FF00 FF"},
        {Format("{0:N0} {1:N2} {2:N0}", 1234567, -1234.5, 999), "1,234,567 -1,234.50 999"},
        {Format("{0:P0} {1:P1}", 0.25, 0.1234), "25% 12.3%"},
        {Format("{0:00} {1:0.00} {1:0.##} {1:#.0} {2:000.0}", 7, 1.5, -2.25), "07 1.50 1.5 1.5 -002.3"},
        {Format("{0:F1} {1:F1}", std::numeric_limits<double>::infinity(), std::numeric_limits<float>::quiet_NaN()),
         "Infinity NaN"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

// Patterns come from tables. Whatever a pattern contains, its text is shown, and nothing throws.
TEST(Format, InvalidPlaceholdersAreLeftInText) {
    for (const char* pattern :
         {"{1}", "{-1}", "{}", "{x}", "{0", "0}", "{", "}", "{99999999999}", "{0,x}", "{0,99999}"}) {
        EXPECT_EQ(Format(pattern, 5), pattern);
    }
    // The lone brace stays as text, and the placeholder after it is still replaced.
    EXPECT_EQ(Format("{ {0}", 5), "{ 5");
    EXPECT_EQ(Format("no values {0}"), "no values {0}");
    // A format that is unknown, out of range or unfit for the type is ignored, and the value
    // appears as if none were given.
    EXPECT_EQ(Format("{0:?} {0:D999} {0:F-1} {1:D2} {2:F2}", 5, 2.5, "text"), "5 5 5 2.5 text");
    // A null C string counts as empty text.
    EXPECT_EQ(Format("[{0}]", static_cast<const char*>(nullptr)), "[]");
}

template <class T>
void ExpectNumbers(std::initializer_list<std::pair<const char*, std::optional<T>>> cases) {
    // Writes the text on failure, since the loop would otherwise not show which case is wrong.
    for (const auto& [text, expected] : cases) EXPECT_EQ(ParseNumber<T>(text), expected) << '"' << text << '"';
}

TEST(ParseNumber, ReturnsNothingUnlessWholeTextIsValidNumber) {
    // Whitespace around the number is allowed, including the "\r" of a Windows line end. One past
    // the largest int32_t gives nothing instead of wrapping round.
    ExpectNumbers<int32_t>({{"42", 42},
                            {" -7\r", -7},
                            {"+7", 7},
                            {"007", 7},
                            {"2147483647", 2147483647},
                            {"2147483648", {}},
                            {"", {}},
                            {" ", {}},
                            {"+", {}},
                            {"+-7", {}},
                            {"7 7", {}},
                            {"7x", {}},
                            {"0x7", {}},
                            {"7.0", {}}});
    // A minus sign is accepted for an unsigned type as long as the value fits: "-0" is 0, "-1"
    // gives nothing.
    ExpectNumbers<uint8_t>({{"255", 255}, {"256", {}}, {"-0", 0}, {"-1", {}}});
    // The decimal separator is a point, and the words for infinity and NaN are refused.
    ExpectNumbers<double>({{"2.5", 2.5}, {".5", 0.5}, {"-1e3", -1000}, {"2,5", {}}, {"inf", {}}, {"nan", {}}});
}

TEST(ParseNumber, StrictThrowsWhereLenientKeepsTheDefault) {
    EXPECT_EQ(ParseStrict<int>("12"), 12);
    EXPECT_THROW(ParseStrict<int>("twelve"), FormatError);
    // Without a given default, the result is 0.
    EXPECT_EQ(ParseOr<int>("twelve"), 0);
    EXPECT_EQ(ParseOr<int>("twelve", 3), 3);
}

TEST(PlainNumber, ReadsThousandsSeparatorsParenthesesAndTrailingSigns) {
    // Parentheses or a trailing minus make the number negative, so "(3)" and " 3 - " are both -3.
    // Two signs at once, as in "-3-" or "(-3)", are invalid.
    const std::pair<const char*, std::optional<double>> cases[] = {
        {"1,200.5", 1200.5}, {"-1.5e3", -1500}, {"(3)", -3}, {" 3 - ", -3}, {"3+", 3}, {"¤3", 3}, {"-3-", {}},
        {"(-3)", {}},        {"(3", {}},        {"()", {}},  {"-", {}},     {",", {}}, {"", {}},  {"three", {}},
    };
    for (const auto& [text, expected] : cases) {
        // PlainNumber only rewrites the text. ParseNumber decides whether it is valid, so bad
        // input must still be bad after the rewriting.
        EXPECT_EQ(ParseNumber<double>(PlainNumber(text)), expected) << '"' << text << '"';
    }
}

TEST(Name, IsTheSameForTheSameText) {
    const std::string text = "OnCatchBall";
    const Name name(text);
    EXPECT_EQ(name, Name("OnCatchBall"));
    EXPECT_NE(name, Name("onCatchBall"));
    EXPECT_EQ(name.text(), text);
    EXPECT_EQ(Name(), Name(""));
    EXPECT_TRUE(Name("").empty());
    // The address of a name's text stays valid, however many names are added.
    const std::string& kept = name.text();
    for (int i = 0; i < 10000; ++i) Name(std::to_string(i));
    // Compares addresses, not texts: a new Name with the same text must lead to the very same
    // string.
    EXPECT_EQ(&kept, &Name(text).text());
}

TEST(EnumNames, ConvertValuesToNamesAndBack) {
    EXPECT_EQ(EnumName(Foot::Right), "Right");
    EXPECT_EQ(EnumValue<Foot>("Right"), Foot(5));
    // Names are matched with regard to case.
    EXPECT_EQ(EnumValue<Foot>("right"), std::nullopt);
    EXPECT_EQ(EnumName(Foot(1)), "");
    // EnumText falls back to the number where EnumName returns an empty text.
    EXPECT_EQ(EnumText(Foot(1)), "1");
}

TEST(Text, SplitsAndReplaces) {
    using Pieces = std::vector<std::string_view>;
    // Empty pieces are kept, also after the last separator: three commas give four pieces.
    EXPECT_EQ(Split("a,,b,", ','), (Pieces{"a", "", "b", ""}));
    EXPECT_EQ(Split("", ','), (Pieces{""}));
    // The separator matches only as a whole, so a lone "\n" doesn't split.
    EXPECT_EQ(Split("a\r\nb\nc", "\r\n"), (Pieces{"a", "b\nc"}));
    EXPECT_EQ(Split("abc", ""), (Pieces{"abc"}));
    EXPECT_EQ(ReplaceAll("one\\ntwo\\n", "\\n", "\n"), "one\ntwo\n");
    // Inserted text isn't searched again. Otherwise replacing "a" with "aa" would never end.
    EXPECT_EQ(ReplaceAll("aaa", "a", "aa"), "aaaaaa");
}

}  // namespace
}  // namespace hc
