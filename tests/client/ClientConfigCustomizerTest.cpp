#include "client/app/ClientConfigCustomizer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "base/Files.h"
#include "client/app/ConfigTest.h"
#include "client/app/GlobalConst.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/MatchConfigs.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

class Files : public IConfigFiles {
public:
    Files(std::initializer_list<std::pair<const std::string, std::string>> texts) : m_texts(texts) {}
    std::optional<std::string> LoadConfig(const std::string& name) override {
        const auto at = m_texts.find(name);
        return at == m_texts.end() ? std::nullopt : std::optional(at->second);
    }
    void ClearConfigCache() override { ++clears; }

    int clears = 0;

private:
    std::map<std::string, std::string> m_texts;
};

class ClientConfigCustomizerTest : public testing::Test {
protected:
    ClientConfigCustomizerTest() { ConfigManager::Destroy(); }
    ~ClientConfigCustomizerTest() override {
        ClientConfigCustomizer::configBundle.reset();
        ConfigManager::Destroy();
    }

    void ParseAll(ClientConfigCustomizer& customizer) {
        ConfigManager::Instance().Initialize(customizer);
        for (int group = 0; group < static_cast<int>(EnumConfigGroup::Count); ++group) {
            ConfigManager::Instance().ParseGroupSync(static_cast<EnumConfigGroup>(group));
        }
    }

    RoutineRunner routines;
};

TEST_F(ClientConfigCustomizerTest, CompletionCopiesSettingsAndPassesOverABadOne) {
    GlobalConst::CHALLENGE_OPEN = 9;
    Files resources = {{"Common",
                        "description\tvalue\r\n"
                        "gGoldGoodsID\t77\r\n"
                        "gQualityColor2\t1,0.5\r\n"
                        "gEnableGuide\t2\r\n"
                        "gEnableTalkingData\t1\r\n"
                        "gChallengePVPOpenTime2\tnoon&14\r\n"
                        "gShootCardDiamond\t5&10\r\n"
                        "gBlockRateAdjust_KeyMatched\t1.5\r\n"}};
    ClientConfigCustomizer customizer(resources, routines);
    ParseAll(customizer);
    EXPECT_EQ(GlobalConst::GOLD_ID, 77u);
    EXPECT_EQ(GlobalConst::QUALITY_COLOR[1], (Colour{1, 0.5f, 0, 1}));
    EXPECT_FALSE(GlobalConst::IS_GUIDE);  // only 1 switches it on
    EXPECT_TRUE(GlobalConst::IS_ENABLE_TALKING_DATA);
    EXPECT_EQ(GlobalConst::CHALLENGE_OPEN, 0u);
    EXPECT_EQ(GlobalConst::CHALLENGE_CLOSE, 0u);
    EXPECT_EQ(GlobalConst::SHOOTCARD_DIAMOND, "5&10");
    EXPECT_EQ(CoreConst::MATCHED_KEY_BLOCK_RATE_ADJUST, IM::Number::Parts(1, 500));
    EXPECT_EQ(resources.clears, 1);
}

TEST_F(ClientConfigCustomizerTest, APackageReplacesTheResourcesUntilAllIsRead) {
    Files resources = {{"Common", "description\tvalue\r\nwhere\tresources\r\n"}};
    ClientConfigCustomizer::configBundle.reset(new Files{{"Common", "description\tvalue\r\nwhere\tpackage\r\n"}});
    ClientConfigCustomizer customizer(resources, routines);
    EXPECT_EQ(customizer.LoadText("Common").md5, "555d6541fb3a90d2b379aff7d8c6bf93");
    ParseAll(customizer);
    EXPECT_EQ(ConfigManager::GetConfig<CommonConfig>()->GetString("where"), "package");
    EXPECT_EQ(ClientConfigCustomizer::configBundle, nullptr);
}

TEST_F(ClientConfigCustomizerTest, AShorterMemoryReportLeavesNothingOfALongerOne) {
    const std::filesystem::path folder = testing::TempDir();
    WriteFile(folder / "ConfigMemory.txt", std::string(100000, 'x'));
    Files resources = {};
    ClientConfigCustomizer customizer(resources, routines);
    ConfigManager::Instance().Initialize(customizer);
    ConfigTest::WriteMemoryReport(folder);
    const std::string report = ReadFile(folder / "ConfigMemory.txt").value();
    EXPECT_TRUE(report.starts_with("Memory usage by parsing. CommonConfig | 0\n"));
    EXPECT_EQ(report.find('x'), std::string::npos);
}

}  // namespace
}  // namespace hc
