/*
 * Reads the tables of AI profiles and names from texts in memory and checks units, repeated rows
 * and rows switched off by "#".
 */
#include "matchcore/config/AIConfig.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

TEST(AIConfigTest, ReadsMillisecondsAndKeepsTheFirstProfileOfAnId) {
    FakeLoader files = {{"AI",
                         "AIID\tdelay\tswitch\ttime_block\r\n"
                         "5\t200\t\t0.5\r\n"
                         "5\t400\t\t0.5\r\n"
                         "6\t100\t#\t0.5\r\n"},
                        {"AIName", "name\tswitch\r\nDust\t\r\nNobody\t#\r\nDust\t\r\n"}};
    const auto table = files.Read<AIConfig>();
    // The second row with id 5 is reported and dropped, so the delay comes from 200, not 400.
    EXPECT_EQ(files.TakeErrors(), std::vector<std::string>{"配置AIID重复,ID:5"});
    const AIConfig::AI* ai = table->GetConfig(5);
    ASSERT_TRUE(ai);
    EXPECT_EQ(ai->delay.raw, 205);
    EXPECT_EQ(ai->devTimeBlock, IM::Number::half);
    EXPECT_FALSE(table->GetConfig(6));
    // Names, unlike ids, may repeat.
    EXPECT_EQ(table->names, (std::vector<std::string>{"Dust", "Dust"}));
}

}  // namespace
}  // namespace hc
