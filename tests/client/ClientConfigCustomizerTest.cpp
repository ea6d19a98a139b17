/*
 * Loads the client's settings from a folder holding a single table and checks where the values end
 * up. Open writes the table and hands ConfigManager the customizer, and ParseAll then reads the
 * groups, after which GlobalConst and CoreConst hold the copied values. All of these are
 * singletons shared by the whole program, so the fixture destroys them after each test.
 */
#include "client/app/ClientConfigCustomizer.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/zip/Zip.h"
#include "client/common/GlobalConst.h"
#include "client/debug/ConfigTest.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/bundles/StartupBundles.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/CoreConst.h"

namespace hc {
namespace {

// Tests run on a package whose only table is that of the settings.
class ClientConfigCustomizerTest : public testing::Test {
protected:
    // The destructor body runs before the members are destroyed, so the singletons go while the
    // customizer still exists.
    ~ClientConfigCustomizerTest() override { DestroySingletons(); }

    void Open(std::string_view settings) {
        WriteFile(folder / "Common.txt", settings);
        PackagedResources::Instance().Open(folder);
        ConfigManager::Instance().Initialize(customizer);
    }
    void ParseAll() {
        for (int group = 0; group < static_cast<int>(EnumConfigGroup::Count); ++group) {
            ConfigManager::Instance().ParseGroupSync(static_cast<EnumConfigGroup>(group));
        }
    }

    const std::filesystem::path folder = ProgramFolder() / "customizer";
    ClientConfigCustomizer customizer;
};

TEST_F(ClientConfigCustomizerTest, InvalidSettingDoesntPreventCopyingOthers) {
    // Starts at a value other than 0 to show that the unreadable "noon" resets the hour instead of
    // leaving it as it was. The 14 after it isn't used either: both hours end up 0.
    GlobalConst::Instance().CHALLENGE_OPEN = 9;
    Open(
        "description\tvalue\r\n"
        "gGoldGoodsID\t77\r\n"
        "gQualityColor2\t1,0.5\r\n"
        "gEnableGuide\t2\r\n"
        "gEnableTalkingData\t1\r\n"
        "gChallengePVPOpenTime2\tnoon&14\r\n"
        "gShootCardDiamond\t5&10\r\n"
        "gBlockRateAdjust_KeyMatched\t1.5\r\n");
    ParseAll();
    EXPECT_EQ(GlobalConst::Instance().GOLD_ID, 77u);
    // The 2 in the setting's name means index 1. The missing blue becomes 0 and the missing alpha
    // 1.
    EXPECT_EQ(GlobalConst::Instance().QUALITY_COLOR[1], (Colour{1, 0.5f, 0, 1}));
    EXPECT_FALSE(GlobalConst::Instance().IS_GUIDE);  // only 1 switches it on
    EXPECT_TRUE(GlobalConst::Instance().IS_ENABLE_TALKING_DATA);
    EXPECT_EQ(GlobalConst::Instance().CHALLENGE_OPEN, 0u);
    EXPECT_EQ(GlobalConst::Instance().CHALLENGE_CLOSE, 0u);
    EXPECT_EQ(GlobalConst::Instance().SHOOTCARD_DIAMOND, "5&10");
    EXPECT_EQ(CoreConst::MATCHED_KEY_BLOCK_RATE_ADJUST, IM::Number::Parts(1, 500));
}

// A match's trace lists a digest for each table, so an added or missing table changes the trace.
TEST_F(ClientConfigCustomizerTest, EachGroupHasItsTables) {
    Open("");
    std::vector<size_t> counts;
    for (int group = 0; group < static_cast<int>(EnumConfigGroup::Count); ++group) {
        counts.push_back(ConfigManager::Instance().group(static_cast<EnumConfigGroup>(group)).configs.size());
    }
    // Entry i counts the tables of the group with enum value i, so moving a table to another group
    // changes two entries.
    EXPECT_EQ(counts, (std::vector<size_t>{5, 18, 44, 24, 1}));
}

TEST_F(ClientConfigCustomizerTest, ConfigBundleOverridesResourcesUntilAllTablesAreRead) {
    Open("description\tvalue\r\nwhere\tresources\r\n");
    // A reference, so that the last check sees the bundle being released by parsing.
    std::unique_ptr<AssetBundle>& package = StartupBundles::Instance().configBundle;
    package =
        AssetBundle::LoadFromMemory(MakeZip({{"config/Common.txt", "description\tvalue\r\nwhere\tpackage\r\n"}}), "");
    // This has to come before ParseAll, since the bundle is gone afterwards.
    EXPECT_EQ(customizer.LoadText("Common").md5, "555d6541fb3a90d2b379aff7d8c6bf93");
    ParseAll();
    EXPECT_EQ(ConfigManager::GetConfig<CommonConfig>()->GetString("where"), "package");
    EXPECT_EQ(package, nullptr);
}

TEST_F(ClientConfigCustomizerTest, AShorterMemoryReportLeavesNothingOfALongerOne) {
    Open("");
    WriteFile(folder / "ConfigMemory.txt", std::string(100000, '!'));
    ConfigTest::WriteMemoryReport(folder);
    const std::string report = ReadFile(folder / "ConfigMemory.txt").value();
    EXPECT_TRUE(report.starts_with("Memory usage by parsing. "));
    EXPECT_EQ(report.find('!'), std::string::npos);
}

}  // namespace
}  // namespace hc
