/*
 * Reads one Hedging file and checks its level factors, its values by element and attribute name,
 * the bonus that attributes add to skills, and the success rates that HedgingHelper derives from
 * it. The tests share the same XML text, but each gets its own loader and table from the fixture.
 * Look-ups may log, so a test empties the error list before it checks the next message.
 */
#include "matchcore/config/HedgingConfig.h"

#include <gtest/gtest.h>

#include "matchcore/config/HedgingHelper.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

// In factor and rate the comma is a decimal mark, while in oppositeID it separates ids.
constexpr std::string_view kHedging = R"(<?xml version="1.0"?>
<Hedging factorMin="0.5" factorMax="2">
  <HedgeLevelFactor><L id="7" factor="0,1" oppositeID="1"/><!-- twice --><L id="7" factor="0,9" oppositeID="2"/></HedgeLevelFactor>
  <multHedgeAttrFactor><M id="8" factor="0,5" oppositeID="3,5,7"/></multHedgeAttrFactor>
  <Steal resultMin="0.1" resultMax="0.9" resultDefault="0.5"/>
  <block><blockFactor rate="0,0009"/></block>
  <SkillExAttr><eDunk_rate origin="1|2" fix="0.5" factor="2"/></SkillExAttr>
</Hedging>)";

class HedgingConfigTest : public testing::Test {
protected:
    // Must be declared before m_table, which is read through it and keeps a pointer to it.
    FakeLoader m_files = {{"Hedging", std::string(kHedging)}};
    std::unique_ptr<HedgingConfig> m_table = m_files.Read<HedgingConfig>();
};

TEST_F(HedgingConfigTest, FirstLevelFactorWinsAndMultiplierHasSeveralAttributes) {
    ASSERT_TRUE(m_table->GetHedgeLevelFactor(7));
    EXPECT_EQ(m_table->GetHedgeLevelFactor(7)->oppositeID, 1u);
    const auto* several = m_table->GetMultHedgeDataById(8);
    ASSERT_TRUE(several);
    ASSERT_EQ(several->size(), 3u);
    EXPECT_EQ((*several)[2].oppositeID, 7u);
    // This factor has steps of 1/1048576, so 0.5 is 524288. The single factor of the element
    // applies to the third id as well.
    EXPECT_EQ((*several)[2].factor.raw, 524288);
    EXPECT_TRUE(m_files.TakeErrors().empty());
    EXPECT_FALSE(m_table->GetHedgeLevelFactor(9));
    EXPECT_EQ(m_files.TakeErrors().size(), 1u);
}

// A missing element and a missing attribute are treated alike: one error and the value 0.
TEST_F(HedgingConfigTest, MissingValueIsLoggedAndCountsAsZero) {
    EXPECT_EQ(m_table->GetRatio("add", "ShootNear").raw, 0);
    EXPECT_EQ(m_files.TakeErrors(), std::vector<std::string>{"hedging ratio: no add in ShootNear"});
    EXPECT_EQ(m_table->GetAttribute("resultMin", "Pass").raw, 0);
    EXPECT_EQ(m_files.TakeErrors(), std::vector<std::string>{"HedgingConfig: no resultMin in Pass"});
    // The value 0.0009 isn't missing. It is so small that it becomes 0 as a Number.
    EXPECT_EQ(m_table->GetSkillNodeAttribute("block", "blockFactor", "rate").raw, 0);
    EXPECT_TRUE(m_files.TakeErrors().empty());
}

TEST_F(HedgingConfigTest, AttributesAddToSkillParameters) {
    AttrValues attrs;
    attrs.InsertIfAbsent(1, 10);
    attrs.InsertIfAbsent(2, 1000);  // attribute 2 has no factor
    // Attribute 1 gives 10 * 0.5 = 5, the given 3 is added, and the factor 2 doubles the sum to
    // 16.
    EXPECT_EQ(m_table->GetSkillAddAttr("eDunk_rate", 3, attrs), IM::Number::FromInt(2 * (5 + 3)));
    EXPECT_EQ(m_table->GetSkillAddAttr("eShoot_rate", 3, attrs), IM::Number::zero);
    // A skill that isn't in the file adds zero, but attributes without the needed entry throw.
    EXPECT_THROW(m_table->GetSkillAddAttr("eDunk_rate", 3, {}), MissingError);
}

// Equal values give the default of 0.5, or 512. Half the opponent's value lowers that by 204
// steps, while a quarter more raises it by 206, so the rate climbs about twice as fast above
// equality.
TEST_F(HedgingConfigTest, SuccessRateRisesWithAttributeRatioWithinLimits) {
    const HedgingHelper steal(*m_table, "Steal");
    struct Case {
        int32_t mine, theirs, rate;
    };
    // In steps of 1/1024, the limits 0.1 and 0.9 are 102 and 921. The second case stays just above the lower limit.
    for (const Case& c : {Case{100, 100, 512}, {0, 100, 103}, {50, 100, 308}, {125, 100, 718}, {900, 100, 921}}) {
        EXPECT_EQ(steal.Calc(IM::Number::FromInt(c.mine), IM::Number::FromInt(c.theirs)).raw, c.rate)
            << c.mine << " against " << c.theirs;
    }
    // An opponent with zero gives certain success, beyond the upper limit of 0.9.
    EXPECT_EQ(steal.Calc(IM::Number::one, IM::Number::zero), IM::Number::one);
}

}  // namespace
}  // namespace hc
