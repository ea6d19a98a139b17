/*
 * Reads a small Common table and checks how its text values are converted by the different
 * getters, and which row counts when a key is repeated.
 */
#include "matchcore/config/CommonConfig.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

// The description column is the key. The first "speed" wins, but the empty value in row e doesn't
// claim its key, so "empty" is 12. Text that doesn't fit the requested type gives 0 without an
// error: 1.5 and -1 aren't unsigned integers.
TEST(CommonConfig, KeepsTheFirstValueOfAKeyAndReadsItAsAsked) {
    FakeLoader files = {{"Common",
                         "owner\tdescription\tvalue\tswitch\r\n"
                         "a\tspeed\t1.5\t\r\n"
                         "b\tspeed\t7\t\r\n"
                         "c\tnegative\t-1\t\r\n"
                         "d\toff\t3\t#\r\n"
                         "e\tempty\t\r\n"
                         "f\tempty\t12\r\n"
                         "g\tbroken\t1.x\r\n"}};
    const auto common = files.Read<CommonConfig>();
    EXPECT_EQ(common->GetNumber("speed"), IM::Number::Parts(1, 500));
    EXPECT_EQ(common->GetNumber("broken"), IM::Number::zero);
    EXPECT_EQ(common->GetPrecNumber("broken"), IM::PrecNumber::zero);
    EXPECT_EQ(common->GetFloat("speed"), 1.5f);
    EXPECT_EQ(common->GetUInt("speed"), 0u);
    EXPECT_EQ(common->GetUInt("negative"), 0u);
    EXPECT_EQ(common->GetUInt("empty"), 12u);
    EXPECT_TRUE(files.TakeErrors().empty());

    // The # in the switch column leaves the row out, so its key is unknown.
    EXPECT_EQ(common->GetString("off"), "");
    EXPECT_EQ(files.TakeErrors(), std::vector<std::string>{"【配置问题】没有key ：off对应数据,配置文件[Common]"});
}

}  // namespace
}  // namespace hc
