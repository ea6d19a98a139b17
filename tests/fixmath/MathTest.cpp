/*
 * Checks fixed-point mathematics against exact raw values, 1024 of which make one, so a result
 * that is off by a single step fails. Tables of cases hold literal results for trigonometry and
 * angles. Integer square roots are instead held against the definition of a root, over squares and
 * their neighbours, powers of two and random numbers. Errors are turned into text by ErrorOf, so
 * their wording is fixed too. The tests share no state and can run in any order.
 */
#include "matchcore/fixmath/Math.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "matchcore/fixmath/Random.h"
#include "tests/fixmath/Shorthand.h"

namespace IM {
namespace {

Number Raw(int32_t raw) {
    return Number::Raw(raw);
}

TEST(Math, ComputesTrigonometricFunctions) {
    const Number one = Number::one;
    const struct {
        const char* what;
        Number result;
        // In steps of 1/1024: the cosine of 1 is 0.5403, and 0.5403 * 1024 gives 553. fastAsin
        // treats arguments beyond 1 or -1 as if they were 1 or -1, so 2 gives the same 1608 as
        // Asin 1.
        int32_t raw;
    } cases[] = {
        {"Cos 0", Math::Cos(N(0)), 1024},
        {"Cos PI", Math::Cos(Math::PI), -1024},
        {"Cos 1", Math::Cos(one), 553},
        {"Cos -1", Math::Cos(-one), 553},
        {"Sin 0", Math::Sin(N(0)), 0},
        {"Sin HALF_PI", Math::Sin(Math::HALF_PI), 1024},
        {"Asin 1/2", Math::Asin(Number::half), 536},
        {"Asin 1", Math::Asin(one), 1608},
        {"fastAsin 2", Math::fastAsin(N(2)), 1608},
        {"fastAsin min", Math::fastAsin(Number::min), -1608},
        {"Acos 1", Math::Acos(one), 0},
        {"Acos -1", Math::Acos(-one), 3216},
        {"Atan 1", Math::Atan(one), 804},
        {"Atan 2", Math::Atan(N(2)), 1133},
        {"Atan -1/2", Math::Atan(-Number::half), -475},
        {"Atan min", Math::Atan(Number::min), -1608},
        {"Atan2 0 -5", Math::Atan2(N(0), N(-5)), 3217},
        {"Atan2 0 -epsilon", Math::Atan2(N(0), Raw(-1)), 0},
        {"Atan2 1 0", Math::Atan2(one, N(0)), 1608},
        {"Atan2 1 1", Math::Atan2(one, one), 804},
        {"Atan2 -1 -1", Math::Atan2(-one, -one), -2413},
        {"Atan2 1 -1", Math::Atan2(one, -one), 2413},
        {"Rad2Deg PI", Math::Rad2Deg(Math::PI), Math::HALF_CIRCLE.raw},
        {"Deg2Rad 180", Math::Deg2Rad(Math::HALF_CIRCLE), Math::PI.raw},
    };
    for (const auto& c : cases) EXPECT_EQ(c.result.raw, c.raw) << c.what;
}

TEST(Math, TakesTheShortWayBetweenAngles) {
    // Whole turns are dropped, and the result lies above -180 and up to 180. From 10 to 350 is
    // 340, less 360 is -20. Exactly half a turn counts as positive, even towards -180. Number::min
    // is 5825 whole turns and 155648 raw steps below zero.
    const struct {
        Number from, to;
        int32_t raw;
    } cases[] = {{N(10), N(350), N(-20).raw}, {N(350), N(10), N(20).raw}, {N(0), N(180), N(180).raw},
                 {N(0), N(-180), N(180).raw}, {N(0), Raw(368639), -1},    {N(0), N(-725), N(-5).raw},
                 {N(0), Number::min, -155648}};
    for (const auto& c : cases) EXPECT_EQ(Math::DeltaAngle(c.from, c.to).raw, c.raw) << c.from.ToString();
    // Goes half of the 20 degrees from 350 upwards. The result isn't brought back below a full
    // turn, so it is 360 and not 0.
    EXPECT_EQ(Math::LerpAngle(N(350), N(10), Number::half), N(360));
}

TEST(Math, InterpolatesWithinBoundsAndRounds) {
    EXPECT_EQ(Math::Lerp(N(0), N(10), Number::half), N(5));
    // The last argument is limited to 0 to 1, so 2 ends at the upper value and -2 at the lower
    // one.
    EXPECT_EQ(Math::Lerp(N(0), N(10), N(2)), N(10));
    EXPECT_EQ(Math::Lerp(N(0), N(10), N(-2)), N(0));
    EXPECT_EQ(Math::LeastMultiple(N(7), N(5)), N(10));
    EXPECT_EQ(Math::LeastMultiple(N(10), N(5)), N(10));
    // Halves are rounded away from zero: 2.5 becomes 3, and -2.5 becomes -3. Products of Number
    // differ, as they round halves up.
    EXPECT_EQ(Math::RndDiv(5, 2), 3);
    EXPECT_EQ(Math::RndDiv(-5, 2), -3);
    EXPECT_EQ(Math::RndDiv(4, 3), 1);
    EXPECT_THROW(Math::RndDiv(1, 0), hc::DivideByZeroError);
}

// Returns whether `root` is the largest whole number whose square isn't above x.
bool IsRoot(uint64_t root, uint64_t x) {
    // Unsigned, because the square after the largest root, 3037000500 squared, no longer fits into
    // an int64_t.
    return root * root <= x && (root + 1) * (root + 1) > x;
}

TEST(Math, RootsAreExact) {
    // Every square that fits into an int32_t, and its neighbours.
    for (int32_t root = 1; root <= 46340; ++root) {
        // 46340 is the last root whose square fits: 46341 squared is 2147488281, above INT32_MAX.
        const int32_t square = root * root;
        ASSERT_EQ(Math::Sqrt(square - 1), root - 1);
        ASSERT_EQ(Math::Sqrt(square), root);
        ASSERT_EQ(Math::Sqrt(square + 1), root);
    }
    EXPECT_EQ(Math::Sqrt(0), 0);
    EXPECT_EQ(Math::Sqrt(INT32_MAX), 46340);

    const auto expectRoot = [](uint64_t x) {
        // Roots above 2^31 are returned as the low 32 bits.
        const auto root = static_cast<uint32_t>(Math::Sqrt(static_cast<int64_t>(x)));
        // ASSERT_TRUE leaves only this lambda, so the loops that call it carry on after a failure.
        ASSERT_TRUE(IsRoot(root, x)) << x;
    };
    constexpr uint64_t kLargest = 3037000499;  // the root of 2^63 - 1
    // The step grows with the root, from 10 at the start, so the loop reaches 2^63 in reasonable
    // time and still tests every magnitude.
    for (uint64_t root = 46341; root <= kLargest; root += 1 + root / 5000) {
        // The last value is one less than the next square, so it is the largest with this root. It
        // exceeds INT64_MAX only if root is kLargest itself, hence the check below.
        for (const uint64_t x : {root * root - 1, root * root, root * root + root, root * root + 2 * root}) {
            if (x <= INT64_MAX) expectRoot(x);
        }
    }
    for (int bit = 31; bit < 63; ++bit) {
        // A negative step is converted to a huge unsigned number, and the sum wraps round to the
        // intended value just below the power of two.
        for (int64_t step = -2; step <= 2; ++step) expectRoot((uint64_t{1} << bit) + step);
    }
    expectRoot(kLargest * kLargest);
    expectRoot(INT64_MAX);
    Random random(1);
    for (int i = 0; i < 200000; ++i) {
        const uint64_t high = random.RandomInt();
        const uint64_t low = random.RandomInt();
        // Shifting by 1 to 32 bits gives numbers of many sizes, and keeps the top bit clear, so
        // the conversion to int64_t can't make them negative.
        expectRoot((high << 32 | low) >> (1 + i % 32));
    }
}

TEST(Math, RootsOfNumbersHaveFiveBitsOfFraction) {
    EXPECT_EQ(Math::Sqrt(N(4)), N(2));
    EXPECT_EQ(Math::Sqrt(Raw(256)), Number::half);
    // The whole root of the raw value is multiplied by 32: 2048 has the root 45, and 45 * 32 is
    // 1440. The closer 1448 would be a different result for a match.
    EXPECT_EQ(Math::Sqrt(N(2)).raw, 1440);
}

TEST(Math, ThrowsOutOfBoundsAndNeverClamps) {
    EXPECT_EQ(ErrorOf([] { Math::CheckLengthRange(N(-22), "x"); }), "none");
    // The bounds themselves are allowed: -22 is -22528 raw and passes, and one step beyond 22528
    // throws. This message shows raw values, whereas that of CheckNotEqual below shows decimals.
    EXPECT_EQ(ErrorOf([] { Math::CheckLengthRange(Raw(22529), "x"); }), "Number x:22529 out of range:(-22528, 22528)");
    EXPECT_EQ(ErrorOf([] { Math::Asin(Raw(1025)); }), "Number Asin(x):1025 out of range:(-1024, 1024)");
    EXPECT_EQ(ErrorOf([] { Math::Cos(N(805)); }), "Number Cos(radians):824320 out of range:(-823552, 823552)");
    EXPECT_EQ(ErrorOf([] { Math::CheckNotEqual(N(2), N(2), "x"); }), "Number x:2 equals 2");
    EXPECT_EQ(ErrorOf([] { Math::Sqrt(-1); }), "Argument of Sqrt shouldn't be negative.-1");
    // int64_t has an overload of its own, which must reject negative numbers too.
    EXPECT_EQ(ErrorOf([] { Math::Sqrt(int64_t{-5}); }), "Argument of Sqrt shouldn't be negative.-5");
}

}  // namespace
}  // namespace IM
