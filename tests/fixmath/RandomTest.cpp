#include "matchcore/fixmath/Random.h"

#include <gtest/gtest.h>

#include <vector>

namespace IM {
namespace {

struct Draws : IDrawTracer {
    void OnDraw(int32_t state) override { list.push_back(state); }
    std::vector<int32_t> list;
};

TEST(Random, DrawsTheSequenceOfItsSeed) {
    Draws draws;
    Random random(1);
    random.tracer = &draws;
    EXPECT_EQ(random.RandomInt(), 48271);
    EXPECT_EQ(random.value().raw, 994);
    random.seed = 99;  // `seed` is only a record, and doesn't affect the generator
    EXPECT_EQ(random.precValue().raw, 1291394886 % 1048576);
    EXPECT_EQ(draws.list, (std::vector<int32_t>{48271, 182605794, 1291394886}));
    EXPECT_EQ(random.curState(), 1291394886);
}

TEST(Random, AnEmptyRangeDrawsNothing) {
    Random random(1);
    EXPECT_EQ(random.Range(5, 5), 5);
    EXPECT_EQ(random.Range(7, 3), 7);
    EXPECT_EQ(random.Range(Number::one, Number::one), Number::one);
    EXPECT_EQ(random.Range(PrecNumber::one, PrecNumber::zero), PrecNumber::one);
    EXPECT_EQ(random.drawCount(), 0u);
    EXPECT_EQ(random.Range(0, 1), 0);
    EXPECT_EQ(random.drawCount(), 1u);
}

TEST(Random, RangesAreHalfOpenForEveryNumberType) {
    Random random(1);
    EXPECT_EQ(random.Range(-8, 8), -8 + 48271 % 16);
    EXPECT_EQ(random.Range(Number::FromInt(-8), Number::FromInt(8)).raw, -8192 + 182605794 % 16384);
    EXPECT_EQ(random.RandomInt(int64_t{1} << 40, (int64_t{1} << 40) + 10), (int64_t{1} << 40) + 1291394886 % 10);
    // This range is twice as wide as that of a random number, so the result is always in its lower half.
    EXPECT_LT(random.Range(INT32_MIN, INT32_MAX), 0);
}

// With a "frozen" seed, the generator returns the same number for ever, and the match would stop. So GameMatchFactory
// rejects match data with such a seed.
TEST(Random, DetectsSeedsThatAlwaysReturnSameNumber) {
    for (const int32_t seed : {0, INT32_MAX, INT32_MIN + 1}) {
        Random random(seed);
        random.RandomInt();
        EXPECT_EQ(random.RandomInt(), random.RandomInt()) << seed;
        EXPECT_TRUE(Random::IsFrozenSeed(seed)) << seed;
    }
    for (const int32_t seed : {1, -1, INT32_MAX - 1, INT32_MIN, INT32_MIN + 2}) {
        Random random(seed);
        random.RandomInt();
        EXPECT_NE(random.RandomInt(), random.RandomInt()) << seed;
        EXPECT_FALSE(Random::IsFrozenSeed(seed)) << seed;
    }
    EXPECT_EQ(Random(-1).seed, INT32_MAX - 1);
}

}  // namespace
}  // namespace IM
