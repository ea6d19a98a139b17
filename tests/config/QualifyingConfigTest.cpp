/*
 * Checks the ladder tables that QualifyingConfig reads from three XML texts: awards by rank, robot
 * teams by rank or level, and prices by number of purchases. All three are read in a single call,
 * and then each lookup is tried with keys inside and outside its rows.
 */
#include "matchcore/config/QualifyingConfig.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

TEST(QualifyingConfigTest, FindsAwardsRobotTeamsAndPrices) {
    FakeLoader files = {{"QualifyingDayAwards",
                         "<Data><Line><ranking>7</ranking><id1>4</id1><value1>50</value1><id2/></Line>"
                         "<Line><ranking>1,10</ranking><id1>4</id1><value1>5</value1></Line></Data>"},
                        {"QualifyingRobot",
                         "<Data><Line><ranking>1,5</ranking><AI>2</AI><level>9</level><modify>20&amp;1.5</modify>"
                         "<star1>1</star1><star2>2</star2><star3>3</star3></Line>"
                         "<Line><ranking>6</ranking><AI>3</AI><level>9</level><modify>20</modify>"
                         "<star1>1</star1><star2>1</star2><star3>1</star3></Line></Data>"},
                        {"QualifyingBuyTimes",
                         "<Data><Line><switch>#</switch><buy_times>1</buy_times></Line>"
                         "<Line><buy_times>1</buy_times><consume_type>x</consume_type><consume_value>30</"
                         "consume_value></Line></Data>"}};
    const auto table = files.Read<QualifyingConfig>();
    EXPECT_TRUE(files.errors().empty());

    // Rank 7 fits both the row "7" and the row "1,10", and the first one wins with value 50. Its
    // empty id2 adds no award.
    EXPECT_EQ(table->GetAwardsData(7)->databyid.size(), 1u);
    EXPECT_EQ(table->GetAwardsData(7)->databyid[0].value, 50u);
    EXPECT_EQ(table->GetAwardsData(10)->rank_min, 1u);
    EXPECT_FALSE(table->GetAwardsData(11));

    ASSERT_EQ(table->RobotPlayerData.size(), 2u);
    // Both robot rows have level 9, so the lookup by level returns the first.
    EXPECT_EQ(table->GetRobotPlayerAttr(9), &table->RobotPlayerData[0]);
    EXPECT_EQ(table->RobotPlayerData[0].basic, 20u);
    EXPECT_EQ(table->RobotPlayerData[0].hedging, 1.5f);
    // A modify cell needs both parts. "20" alone leaves the defaults 0 and 1.0, and even its 20 is
    // dropped.
    EXPECT_EQ(table->RobotPlayerData[1].basic, 0u);
    EXPECT_EQ(table->RobotPlayerData[1].hedging, 1.0f);
    EXPECT_EQ(table->GetRobotPlayer(9).size(), 3u);
    EXPECT_TRUE(table->GetRobotPlayer(1).empty());
    // This lookup goes by rank, not level: rank 6 belongs to the second row.
    EXPECT_EQ(table->RobotTeamAI(6), 3u);

    // The first row for purchase 1 is switched off by #, so it doesn't block the second, which
    // costs 30. The consume_type "x" is not a number but logs nothing.
    ASSERT_TRUE(table->GetQualifyingConsume(1));
    EXPECT_EQ(table->GetQualifyingConsume(1)->consume_value, 30u);
}

}  // namespace
}  // namespace hc
