/*
 * Feeds small talent tables to TalentConfig through a FakeLoader and checks what the lookups
 * return. The first test follows one full row from its cells to parameters, conditions, flags and
 * effects, and expects malformed parts to vanish without an error. The second shows the opposite
 * case, a value that is no number, which is reported and costs the talent its parameters.
 */
#include "matchcore/config/TalentConfig.h"

#include <gtest/gtest.h>

#include "matchcore/terms/TalentCondition.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

TEST(TalentConfig, ReadsParametersConditionsAndEffects) {
    FakeLoader files = {{"Talent",
                         "ID\tname\tspecial_parameter\tcondition_parameter\tdisable_condition\teffects_id\r\n"
                         "12\tOld\t\t\t\t\r\n"
                         "12\tCalm\t1:5&2:10%&7&7:1:2\t3:0.5&x:2\tNearDunk&DropBall\t501:502:abc\r\n"
                         "\tNobody\t\t\t\t\r\n"
                         "13\tPlain\t\t\t\t\r\n"}};
    const auto talents = files.Read<TalentConfig>();
    // Four rows give two talents: the id 12 counts once, and the row without an id is left out.
    EXPECT_EQ(talents->TalentItems.size(), 2u);
    const TalentItem* calm = talents->GetConfigData(12);
    ASSERT_NE(calm, nullptr);
    EXPECT_EQ(calm->name(), "Calm");  // the last row of an id wins
    // 16448 is 16384 + 64, so the two names in the cell set one bit each.
    EXPECT_EQ(calm->disableCondition, 16448);
    EXPECT_EQ(calm->effects_id, (std::vector<uint32_t>{501, 502}));

    const SkillSpecs* specs = talents->GetTalentSpecialAttr(12);
    ASSERT_NE(specs, nullptr);
    // Of the four parts, 1:5 and 2:10% are pairs. "7" has too few fields and "7:1:2" too many, so
    // both are skipped.
    EXPECT_EQ(std::distance(specs->begin(), specs->end()), 2);
    const SkillSpec* rate = specs->Find(SkillSpecParam::eShoot_rate);
    ASSERT_NE(rate, nullptr);
    // The percent sign chooses the operator eMulti and doesn't divide the value, which stays 10.
    EXPECT_EQ(rate->value, IM::Number::FromInt(10));
    EXPECT_EQ(rate->paramOp, SkillSpecParamOp::eMulti);
    const TalentCondtionParams* conditions = talents->GetTalentConditionParams(12);
    ASSERT_NE(conditions, nullptr);
    EXPECT_EQ(conditions->Find(3)->value, IM::Number::half);
    EXPECT_EQ(conditions->Find(0)->value, IM::Number::two);  // an id that is no number counts as 0

    EXPECT_EQ(talents->GetTalentSpecialAttr(13), nullptr);
    EXPECT_EQ(talents->GetTalentConditionParams(99), nullptr);
    EXPECT_TRUE(files.errors().empty());
}

TEST(TalentConfig, ABadParameterCostsOnlyThatTalentItsParameters) {
    FakeLoader files = {{"Talent",
                         "ID\tspecial_parameter\r\n"
                         "1\t2:lots\r\n"
                         "2\t2:3\r\n"}};
    const auto talents = files.Read<TalentConfig>();
    EXPECT_FALSE(files.TakeErrors().empty());
    // The talent itself remains in the table, although its parameters can't be read, and the row
    // after it is read as usual.
    EXPECT_NE(talents->GetConfigData(1), nullptr);
    EXPECT_EQ(talents->GetTalentSpecialAttr(1), nullptr);
    EXPECT_NE(talents->GetTalentSpecialAttr(2), nullptr);
}

}  // namespace
}  // namespace hc
