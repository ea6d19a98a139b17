// Tests IM::Number and IM::PrecNumber: rounding, overflow, and conversion to and from text.
#include "matchcore/fixmath/Number.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "matchcore/fixmath/PrecNumber.h"
#include "tests/base/LogRecorder.h"
#include "tests/fixmath/Shorthand.h"

namespace IM {
namespace {

using Lines = std::vector<std::string>;

TEST(Number, CanBeMadeFromRawValueIntegerOrThousandths) {
    EXPECT_EQ(Number::Raw(7).raw, 7);
    EXPECT_EQ(Number::FromInt(7).raw, 7168);
    // Thousandths are rounded to the nearest step: 999 is 1022.98 steps, so 1023. With a negative
    // whole part, a positive fraction leads away from zero: -1 and 500 make -1.5. A whole part of
    // 0 has no sign, so -0.5 needs the fraction -500.
    const struct {
        int32_t whole, thousandths, raw;
    } cases[] = {{0, 500, 512},    {0, 100, 102},    {0, 999, 1023},  {0, 1, 1},     {1, 500, 1536},
                 {-1, 500, -1536}, {-1, -500, 1536}, {0, -500, -512}, {-3, 0, -3072}};
    for (const auto& c : cases) EXPECT_EQ(Number::Parts(c.whole, c.thousandths).raw, c.raw) << c.whole;
}

TEST(Number, RoundsProductsAndQuotientsToTheNearestStep) {
    const Number half = Number::half;
    // Division by zero doesn't throw: the quotient is 0, and the remainder is the dividend.
    // Remainders take the sign of the dividend, so -7 % 3 is -1. Shift counts are taken modulo 32,
    // so 33 shifts by one bit.
    const struct {
        Number result;
        int32_t raw;
    } cases[] = {
        {Number::Raw(1536) * Number::Raw(1536), 2304},
        {Number::Raw(1) * half, 1},   // halves are rounded up
        {Number::Raw(-1) * half, 0},  // towards plus infinity
        {N(1) / N(3), 341},
        {N(-1) / N(3), -341},
        {N(2) / N(3), 683},
        {N(5) / N(0), 0},
        {N(0) / N(0), 0},
        {Number::Raw(-7) % Number::Raw(3), -1},
        {N(5) % N(0), 5120},
        {Number::min % Number::Raw(-1), 0},
        {Number::Raw(3) << 33, 6},
    };
    for (const auto& c : cases) EXPECT_EQ(c.result.raw, c.raw);
}

TEST(Number, OverflowWraps) {
    EXPECT_EQ(Number::max + Number::epsilon, Number::min);
    EXPECT_EQ(Number::min - Number::epsilon, Number::max);
    EXPECT_EQ(-Number::min, Number::min);
    // The product is computed in 64 bits, rounded and shifted by ten bits, which gives 2^52 -
    // 2^22. Its low 32 bits are -2^22.
    EXPECT_EQ((Number::max * Number::max).raw, -4194304);
    // The quotient is 2^41, whose low 32 bits are all zero. Dividing the raw integers in 32 bits
    // would overflow.
    EXPECT_EQ(Number::min / Number::Raw(-1), Number());
    EXPECT_EQ(Number::max << 1, Number::Raw(-2));
}

TEST(Number, FloorCeilingRoundAndTruncateReturnIntegers) {
    // The cases with halves tell the functions apart. -2.5 has the floor -3 and rounds to -2,
    // while 2.5 rounds to 3, so halves go up on both sides of zero.
    const struct {
        int32_t raw, floor, ceiling, round, truncate;
    } cases[] = {
        {-1024, -1, -1, -1, -1}, {-1536, -2, -1, -1, -1}, {2560, 2, 3, 3, 2}, {-2560, -3, -2, -2, -2}, {1, 0, 1, 0, 0}};
    for (const auto& c : cases) {
        const Number n = Number::Raw(c.raw);
        EXPECT_EQ(n.floor(), c.floor) << c.raw;
        EXPECT_EQ(n.ceiling(), c.ceiling) << c.raw;
        EXPECT_EQ(n.round(), c.round) << c.raw;
        EXPECT_EQ(n.truncate(), c.truncate) << c.raw;
    }
}

TEST(Number, ApproximatelyAllowsOneStep) {
    EXPECT_TRUE(Number::Approximately(Number::Raw(100), Number::Raw(101)));
    EXPECT_FALSE(Number::Approximately(Number::Raw(100), Number::Raw(102)));
    // The third argument replaces the tolerance of one step, and a difference equal to it still
    // passes.
    EXPECT_TRUE(Number::Approximately(Number::Raw(100), Number::Raw(80), Number::Raw(20)));
    // The distance is 2^31 steps, one more than Number::max. In 32 bits it would wrap to a
    // negative number and wrongly pass as small.
    EXPECT_FALSE(Number::Approximately(Number::min, Number::zero, Number::max));
}

TEST(Number, ToStringWritesDecimalPoint) {
    EXPECT_EQ(Number::half.ToString(), "0.5");
    EXPECT_EQ(Number::epsilon.ToString(), "0.0009765625");
    EXPECT_EQ(N(-3).ToString(), "-3");
    // The text is rounded: the exact value is one step below 2097152. So text isn't a reliable way
    // to store a Number.
    EXPECT_EQ(Number::max.ToString(), "2097152");
    EXPECT_EQ(Number::Parts(2, 250).ToString("f1"), "2.3");
}

TEST(Number, ParsesNumbersFromTables) {
    hc::LogRecorder log;
    const struct {
        const char* text;
        int32_t raw;
        // What the text must log, where an empty list means nothing at all. Some texts log an
        // error and yet yield a value, such as "1,5", which still counts as 1.5.
        Lines logged;
    } cases[] = {
        {"3", 3072, {}},
        {" -0.25 ", -256, {}},
        {"0.1", 102, {}},
        {"0.999", 1022, {}},  // truncated, not rounded
        {"0.0009765625", 1, {}},
        {"0.3000000000", 307, {}},
        // Longer fractions usually get a wrong value, but all clients must read them alike.
        {"0.30000000000", 512, {"error: \"0.30000000000\" has more than ten decimals, so it counts as 0.5."}},
        {"-2.333333333333333",
         -2901,
         {"error: \"-2.333333333333333\" has more than ten decimals, so it counts as -2.833008."}},
        {"0.30000000000000004",
         512,
         {"error: \"0.30000000000000004\" has more than ten decimals, so it counts as 0.5."}},
        {"1.00000000000000000000", 1024, {}},
        {"\u00A0\u3000 1.5 \u3000\u00A0", 1536, {}},
        {"1,5", 1536, {"error: TryParseError,text:1,5"}},
        {"3.", 3072, {"error: [Length == 2]TryParseError,token[1] IsNullOrEmpty"}},
    };
    for (const auto& c : cases) {
        // The fraction is cut off, so "0.999" gives 1022, one step less than Number::Parts(0,
        // 999).
        EXPECT_EQ(Number::Parse(c.text).raw, c.raw) << c.text;
        // Take also empties the log, so each text is checked against its own lines only.
        EXPECT_EQ(log.Take(), c.logged) << c.text;
    }
}

TEST(Number, ReportsErrorsWhenParsingInvalidText) {
    hc::LogRecorder log;
    const struct {
        const char* text;
        Lines logged;
    } cases[] = {
        {"", {"error: [Length == 1]TryParseError,token[0] IsNullOrEmpty"}},
        {"fast", {"error: [Length == 1]TryParseError,token[0]:fast"}},
        {".5", {"error: [Length == 2]TryParseError,token[0] IsNullOrEmpty"}},
        {"x.5", {"error: [Length == 2]TryParseError,token[0]:x"}},
        {"1.2.3", {}},
    };
    for (const auto& c : cases) {
        // Starts at one, to show that a failed TryParse sets the result to zero instead of leaving
        // it alone.
        Number result = Number::one;
        EXPECT_FALSE(Number::TryParse(c.text, result)) << c.text;
        EXPECT_EQ(result, Number::zero);
        EXPECT_EQ(log.Take(), c.logged) << c.text;
    }
    try {
        // Parse throws where TryParse returns false. FAIL is reached only if it didn't throw.
        Number::Parse("1.2.3");
        FAIL();
    } catch (const hc::FormatError& error) {
        EXPECT_STREQ(error.what(), "Number.Parse: Illegal format1.2.3");
    }
    Number result;
    // TryParse can throw as well. A bad whole part makes it return false, as "x.5" does above, but
    // a bad or far too long fraction throws. Callers can't rely on the return value alone.
    EXPECT_THROW(Number::TryParse("1.x", result), hc::FormatError);
    EXPECT_THROW(Number::TryParse("0.1234567890x", result), hc::FormatError);
    EXPECT_THROW(Number::TryParse("0.3333333333333333333333333", result), hc::FormatError);
}

TEST(PrecNumber, CalculatesWithHigherPrecision) {
    // One is 2^20 = 1048576 raw here, and the fraction is given in millionths, so 500000 is
    // 524288.
    EXPECT_EQ(PrecNumber::Parts(0, 500000).raw, 524288);
    EXPECT_EQ(PrecNumber::Parts(-1, 250000).raw, -1310720);
    // A step of Number is 1024 steps of PrecNumber, so this direction is exact. The way back
    // rounds down: -1 becomes -1 and not 0.
    EXPECT_EQ(PrecNumber(Number::Raw(-3)).raw, -3072);
    EXPECT_EQ(static_cast<Number>(PrecNumber::Raw(-1)), Number::Raw(-1));
    EXPECT_EQ((PrecNumber::Raw(1) * PrecNumber::Raw(524288)).raw, 1);
    EXPECT_EQ(PrecNumber::Parts(2, 500000).round(), PrecNumber::FromInt(3));
    // One step below -0.5, so it rounds to -1.
    EXPECT_EQ(PrecNumber::Raw(-524289).round(), PrecNumber::FromInt(-1));

    hc::LogRecorder log;
    // A fraction above one whole logs a failed assertion, but is still added up: 2000000
    // millionths make 2.
    EXPECT_EQ(PrecNumber::Parts(0, 2000000), PrecNumber::two);
    EXPECT_EQ(log.Take(), Lines{"error: Assertion failed."});
}

TEST(PrecNumber, ParsesDecimalCommaButNotPoint) {
    const struct {
        const char* text;
        int32_t raw;
    } cases[] = {{"0,5", 524288}, {"-1,25", -1310720}, {"7", 7340032}, {"0,000001", 1}, {"\u00A00,5\u3000", 524288}};
    for (const auto& c : cases) EXPECT_EQ(PrecNumber::Parse(c.text).raw, c.raw) << c.text;
    // Number::Parse reads a point without complaint, but this one throws. As ToString writes a
    // point, its text can't be parsed again.
    EXPECT_THROW(PrecNumber::Parse("0.5"), hc::FormatError);
    EXPECT_THROW(PrecNumber::Parse("1,2,3"), hc::FormatError);
    EXPECT_EQ(PrecNumber::Parse("0,5").ToString(), "0.5");
}

}  // namespace
}  // namespace IM
