/*
 * Checks two look-ups of FightingCapacityConfig: the expected score difference for a capacity
 * ratio, and the factor for an enhance level.
 */
#include "matchcore/config/FightingCapacityConfig.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

// The highest step that isn't above the ratio counts: 1.499 still gets the 2 of step 1.2. The
// later row for 1.2 replaces the earlier one, so 9 is not returned.
TEST(FightingCapacityTest, ExpectedScoreDifferenceDependsOnCapacityRatio) {
    FakeLoader files = {{"ExpectedScoreDiff", "fc_ratio\tscore_diff\r\n1\t0\r\n1.2\t9\r\n1.5\t4\r\n1.2\t2\r\n"}};
    const auto table = files.Read<FightingCapacityConfig>();
    // Drops what was logged while reading, so that the checks below see errors of look-ups alone.
    files.TakeErrors();
    struct Case {
        int32_t thousandths, difference;
    };
    for (const Case& c : {Case{100, 0}, {190, 0}, {200, 2}, {499, 2}, {500, 4}, {999, 4}}) {
        EXPECT_EQ(table->GetExpectedScoreDiff(IM::Number::Parts(1, c.thousandths)), c.difference) << c.thousandths;
    }
    EXPECT_TRUE(files.errors().empty());
    // A ratio below the first step gives 0 and logs an error.
    EXPECT_EQ(table->GetExpectedScoreDiff(IM::Number::half), 0);
    EXPECT_EQ(files.errors().size(), 1u);
}

// Level 9 is clamped to 6 and finds 1.5. Level -10 is clamped to -6, which has no row, so the
// message names -6.
TEST(FightingCapacityTest, EnhanceLevelIsClampedAndMissingLevelHasFactorOne) {
    FakeLoader files = {{"ExpectedScoreDiff", "fc_ratio\tscore_diff"}, {"AttrEnhance", "level\tfactor\r\n6\t1.5\r\n"}};
    const auto table = files.Read<FightingCapacityConfig>();
    EXPECT_EQ(files.TakeErrors(), std::vector<std::string>{"配置文件ExpectedScoreDiff，未读出内容！"});
    EXPECT_EQ(table->GetEnhanceFactor(9), IM::Number::Parts(1, 500));
    EXPECT_EQ(table->GetEnhanceFactor(-10), IM::Number::one);
    EXPECT_EQ(files.TakeErrors(),
              std::vector<std::string>{"Enhance factor of level -6 does not exist.  配置文件[AttrEnhance]"});
}

}  // namespace
}  // namespace hc
