/*
 * Feeds short XML texts, keyed by table name, through FakeLoader into MatchPointsConfig, then
 * checks the parsed positions and the collected errors. Point builds the XML that each case wraps
 * in its own parent elements. Read still returns a table when a text is incomplete, so values and
 * errors can be checked side by side.
 */
#include "matchcore/config/MatchPointsConfig.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

std::string Point(const std::string& name, const std::string& position) {
    return "<" + name + "><Point>" + position + "</Point><Rotation>(0,0,0,1)</Rotation></" + name + ">";
}

TEST(MatchPointsConfigTest, ReadsPointListsInOrderAfterXmlDeclaration) {
    FakeLoader files = {{"BeginPos", "<?xml version=\"1.0\"?><BeginPos><DefenseNode>" + Point("a", "(1,0,0)") +
                                         Point("b", "(2, 0, 0)") + "</DefenseNode><OffenseNode>" +
                                         Point("a", "(3.5,0,-1)") + "</OffenseNode></BeginPos>"},
                        {"FreeThrowCenter", Point("FreeThrowCenter", "(0,0,8)")}};
    const auto table = files.Read<MatchPointsConfig>();
    EXPECT_TRUE(files.errors().empty());
    ASSERT_EQ(table->BeginPos.defenses_transform.size(), 2u);
    EXPECT_EQ(table->BeginPos.defenses_transform[1].position.x, IM::Number::two);
    ASSERT_EQ(table->BeginPos.offenses_transform.size(), 1u);
    EXPECT_EQ(table->BeginPos.offenses_transform[0].position.x, IM::Number::Parts(3, 500));
    // Point writes (0,0,0,1) as the rotation of every element, which has to read as the identity.
    EXPECT_EQ(table->FreeThrowCenter.transform.rotation, IM::Quaternion::identity);
}

TEST(MatchPointsConfigTest, MissingPointStopsParsingItsFileAndIsLogged) {
    FakeLoader files = {
        {"GrabZone_Pos", "<Zones><BallNode>" + Point("p", "(1,0,0)") + "</BallNode><ZoneNode>" + Point("p", "(1,0,0)") +
                             "</ZoneNode>" + Point("MainRole", "(4,0,0)") + "</Zones>"},
        {"MassBall_Pos", "<M>" + Point("NPC", "(1,0,0)") + Point("MainRole", "(2,0,0)") + "</M>"}};
    // GrabZone_Pos lacks its NPC point, yet MainRole keeps x = 4 because it is read before NPC.
    // The error ends that text alone, so MassBall_Pos is still read.
    const auto table = files.Read<MatchPointsConfig>();
    ASSERT_EQ(files.errors().size(), 1u);
    EXPECT_NE(files.errors()[0].find("GrabZone_Pos"), std::string::npos) << files.errors()[0];
    EXPECT_NE(files.errors()[0].find("\"NPC\""), std::string::npos) << files.errors()[0];
    EXPECT_EQ(table->GrabZonePos.mainRole_transform.position.x, IM::Number::FromInt(4));
    EXPECT_EQ(table->MassBallPos.mainRole_transform.position.x, IM::Number::two);
}

}  // namespace
}  // namespace hc
