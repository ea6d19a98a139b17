// Tests the hall's tables where they do more than store columns: cells with a syntax of their own, rows with the same
// key, and look-ups that search several rows.
#include <gtest/gtest.h>

#include "client/common/ClientStatus.h"
#include "client/common/LanguageConfig.h"
#include "client/common/ServerTime.h"
#include "client/halltables/ActivityConfig.h"
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/BadgeSlotConfig.h"
#include "client/halltables/CareerConfig.h"
#include "client/halltables/CorpsGradeConfig.h"
#include "client/halltables/EntertainmentCConfig.h"
#include "client/halltables/FashionMakerConfig.h"
#include "client/halltables/FirstBoxWinConfig.h"
#include "client/halltables/FreeLimitTimeConfig.h"
#include "client/halltables/GoodsComposeNewConfig.h"
#include "client/halltables/GoodsConfig.h"
#include "client/halltables/HeadIconConfig.h"
#include "client/halltables/LadderConfig.h"
#include "client/halltables/LotteryConfig.h"
#include "client/halltables/MapConfig.h"
#include "client/halltables/NameConfig.h"
#include "client/halltables/NewComerSignConfig.h"
#include "client/halltables/PassConfig.h"
#include "client/halltables/PlayerIconConfig.h"
#include "client/halltables/QualifyingNewConfig.h"
#include "client/halltables/QualifyingNewerConfig.h"
#include "client/halltables/QualityAttrCorConfig.h"
#include "client/halltables/RoleAddAttriConfig.h"
#include "client/halltables/RoleGiftConfig.h"
#include "client/halltables/RoleGradeConfig.h"
#include "client/halltables/RoleLevelConfig.h"
#include "client/halltables/RoleShopConfig.h"
#include "client/halltables/SignConfig.h"
#include "client/halltables/SkillUpConfig.h"
#include "client/halltables/StarAttrConfig.h"
#include "client/halltables/StoreGoodsConfig.h"
#include "client/halltables/TaskDataConfig.h"
#include "client/halltables/TeamLevelConfig.h"
#include "client/halltables/TrialConfig.h"
#include "client/halltables/VipPrivilegeConfig.h"
#include "client/platform/privileges/PlatformPrivilegeConfig.h"
#include "client/platform/reports/AppStoreCmtConfig.h"
#include "matchcore/config/CoreConst.h"
#include "tests/config/FakeLoader.h"
#include "tests/halltables/Sheet.h"

namespace hc {
namespace {

using Numbers = std::vector<uint32_t>;

// A null result becomes "none", so a failed look-up shows as a wrong text instead of a crash.
// Every pair is followed by a space, the last one too, so the expected texts also end in one.
std::string TextOf(const Amounts* amounts) {
    if (!amounts) return "none";
    std::string text;
    for (const auto& [key, count] : *amounts) text += Format("{0}:{1} ", key, count);
    return text;
}

class HallTablesTest : public testing::Test {
protected:
    // Tests change the appraisal flag, the server time and the channel, which all live outside the
    // fixture. They are reset here because a failed ASSERT leaves a test before its last line.
    // This body runs before `loader` is destroyed.
    ~HallTablesTest() override {
        CoreConst::IsAppraisalServer = false;
        DestroySingletons();
    }

    // The first line holds the column names. Sheet turns each ";" into a tab, so no cell can
    // contain one. Giving the same name again replaces the text.
    void File(const std::string& name, std::initializer_list<std::string_view> lines) {
        loader.files[name] = Sheet(lines);
    }

    // Reads the table with ConfigManager, after the texts and award packs that it may look up.
    template <class Table>
    const Table& Read() {
        // Files must be set before this call. Those of the texts and award packs may be left out.
        // A table without a file comes back empty, not null.
        loader.Register<LanguageConfig, AwardPackDataConfig, Table>();
        return *ConfigManager::GetConfig<Table>();
    }
    void Texts(std::initializer_list<std::string_view> lines) {
        File("conststring_" + LanguageConfig::getLanguage(), lines);
    }

    FakeLoader loader;
};

TEST_F(HallTablesTest, GoodsKeepFirstDuplicateRowAndHaveTranslatedNames) {
    Texts({"name;info", "CAP;A cap"});
    File("Goods", {"id;name;category;sub_category;suit_id;suit_addn_attr;switch", "7;CAP;6;1;3;1:10&2:20|1:30",
                   "7;OTHER;11", "8;FRAME;11", "9;OFF;11;;;;#", "10;COAT;6;2&4;3"});
    File("GoodsUse", {"id;new_type1;new_id1;odds1;num_min1;num_max1;new_type2;new_id2;odds2;num_min2;num_max2",
                      "7;1;2;5000;3;4;1;0;1;1;1"});
    const auto& goods = Read<GoodsConfig>();

    EXPECT_EQ(goods.GetgoodsAttrConfig(7)->name(), "A cap");
    // Only item 8 is left in category 11: the second row 7 repeats an id, and row 9 has the mark
    // "#", which drops the whole row in this table.
    EXPECT_EQ(goods.GetGoodsDicByCategory(11).size(), 1u);
    EXPECT_EQ(goods.GetHeadIconGoods(8)->id, 8u);
    // Item 7 kept category 6 from its first row. Had the second row replaced it, the item would be
    // found here like item 8.
    EXPECT_EQ(goods.GetHeadIconGoods(7), nullptr);
    // In "1:10&2:20|1:30", "|" parts the steps, which count from 1, "&" parts the attributes of a
    // step, and ":" an attribute from its value. Step 1 is {1: 10, 2: 20} and step 2 is {1: 30}.
    const auto& steps = goods.GetSuitAttrConfig(7)->addn_attr;
    EXPECT_EQ(*steps.Find(1)->Find(2), 20u);
    EXPECT_EQ(*steps.Find(2)->Find(1), 30u);
    EXPECT_EQ(goods.GetSuitAttrConfig(10)->parts, (std::vector<uint32_t>{2, 4}));
    // The second group of columns has new_id2 = 0 and is left out, although its odds and amounts
    // are filled in.
    ASSERT_EQ(goods.GetGoodsUseConfig(7)->args.size(), 1u);
    EXPECT_EQ(goods.GetGoodsUseConfig(7)->args[0].num_max, 4u);
}

TEST_F(HallTablesTest, AwardHasThreeColumnsAndLastPackWithSameIdWins) {
    File("AwardPack",
         {"id;award_id1;award_value1;award_prob1;award_id2;award_value2;award_prob2;award_id3;award_value3", "7;1;1",
          "7;1001;2-6;3000;0;9;1;1002;5"});
    const auto packs = loader.Read<AwardPackDataConfig>();
    std::vector<Numbers> awards;
    for (const auto& each : *packs->GetAwardPackDatasByID(7))
        awards.push_back({each.award_id, each.award_value, each.award_max_value, each.award_prob});
    // The later row has replaced "7;1;1" completely. "2-6" gives a lowest and a highest value,
    // while a plain "5" counts as both. The middle award is dropped for its id 0. The third has no
    // probability column and gets 10000.
    EXPECT_EQ(awards, (std::vector<Numbers>{{1001, 2, 6, 3000}, {1002, 5, 5, 10000}}));
}

TEST_F(HallTablesTest, StoreRefreshWithoutOwnRowCostsAsMuchAsLastRow) {
    File("StoreRefreshConsume", {"store_id;times;consume", "5;3;30", "5;1;10"});
    File("StoreGoods", {"store_id;goods_id;consume_type;limit_date", "5;9;1&x&3;0", "5;9;7"});
    const auto& store = Read<StoreGoodsConfig>();
    EXPECT_EQ(store.GetConsume(5, 3)->consume, 30u);
    // The fallback is the last row in the file, not the one with the most times. So the second
    // refresh, which has no row, costs 10 and not 30.
    EXPECT_EQ(store.GetConsume(5, 2)->consume, 10u);
    EXPECT_EQ(store.GetConsume(6, 1), nullptr);
    // The "x" becomes 0 and keeps its place, so the numbers after it don't shift. The second row
    // for goods 9 is ignored; otherwise the list would be {7}.
    EXPECT_EQ(store.GetStoreGoodsData(5, 9)->store_good_consume_type, (std::vector<int32_t>{1, 0, 3}));
}

TEST_F(HallTablesTest, TreasureHuntTimesUseServerTimeZoneAndFirstRow) {
    // Eight hours ahead of UTC, 1970-01-01 08:00:00 is second 0. So the first row runs from 0 to
    // 100 and the one with id 1 from 50 to 200.
    File("SnatchTreasureStoreConfig",
         {"id;type;start_time;end_time;awardpack", "2;1;1970-01-01 08:00:00;1970-01-01 08:01:40;20",
          "2;1;1970-01-01 08:00:00;2000-01-01 00:00:00;21", "1;1;1970-01-01 08:00:50;1970-01-01 08:03:20;10"});
    const auto& lottery = Read<LotteryConfig>();
    // At 100 both hunts are open, since the last second still counts, and the one that stands
    // first in the file wins. At 201 there is no hunt, which also shows that the longer duplicate
    // with pack 21 was ignored.
    for (const auto& [now, pack] : {std::pair{0, 20u}, {100, 20u}, {101, 10u}, {201, 0u}}) {
        ServerTime::Instance().set_mTime(now);
        const auto* hunt = lottery.GetSnatchTreasureByType(1);
        EXPECT_EQ(hunt ? hunt->front().awardpack : 0, pack) << "at " << now;
    }
}

TEST_F(HallTablesTest, VipLevelsAreSearchedInFileOrder) {
    File("VipPrivilege", {"level;consume;unlock1;unlock2", "0;0", "1;100;3&9;9&5", "3;900", "2;500"});
    File("VipExclusive", {"priv_id;desc", "3;three", "5;five"});
    const auto& vip = Read<VipPrivilegeConfig>();
    EXPECT_EQ(loader.TakeErrors().size(), 1u);  // privilege 9 is listed twice
    // Level 3, which needs 900, stands before level 2 with 500. The search for 600 ends at the 900
    // and stays at level 1, so the order of the rows matters.
    EXPECT_EQ((Numbers{vip.GetVipLevel(99), vip.GetVipLevel(100), vip.GetVipLevel(600)}), (Numbers{0, 1, 1}));
    EXPECT_EQ(vip.maxVip, 3u);
    // Level 1 gathers 3, 9 and 5 from its two unlock columns. Privilege 9 has no row in
    // VipExclusive, so 5 comes second.
    EXPECT_EQ(vip.GetExclusive(1)->at(1).desc, "five");
}

TEST_F(HallTablesTest, AScoreFindsItsGrade) {
    File("QualifyingNewer",
         {"score;section;sub_section;star", "100;1;1;0", "110;1;1;1", "120;1;1;2", "130;2;2;1", "140;2;2;2"});
    File("TourNew", {"score", "100", "110"});
    const auto& ranked = Read<QualifyingNewerConfig>();
    const auto scoreOf = [](const auto* grade) { return grade ? grade->score : 0; };
    // Each row has a score, its grade, the previous grade, the next one, and the first grade of the next sub-section.
    for (const Numbers& row : {Numbers{20, 100, 0, 100, 130},
                               {115, 110, 100, 120, 130},
                               {130, 130, 120, 140, 140},
                               {5000, 140, 130, 140, 140}}) {
        // A score below the first row gets the first grade, yet its next grade is that same row,
        // 100, and not 110. At the upper end, the next grade and sub-section stay at the last row,
        // 140, instead of being null.
        EXPECT_EQ((Numbers{row[0], scoreOf(ranked.GetGrade(row[0])), scoreOf(ranked.GetPrevGrade(row[0])),
                           scoreOf(ranked.GetNextGrade(row[0])), scoreOf(ranked.GetNextSubSection(row[0]))}),
                  row);
    }
    Numbers fall;
    for (const auto* grade : ranked.GetGradeBetweenScores(130, 110)) fall.push_back(grade->score);
    EXPECT_EQ(fall, (Numbers{130, 120, 110}));
    EXPECT_EQ(ranked.MinBloodBronzeScore(), 130u);
    // The tour has a table of its own. There, a score below the first grade has no grade.
    EXPECT_EQ(loader.Read<QualifyingNewConfig>()->GetGrade(20), nullptr);
}

TEST_F(HallTablesTest, EmptyGradeTableHasNoGradeAndLogsOneError) {
    const auto& ranked = Read<QualifyingNewerConfig>();
    // Drops what the reading logged, so that the count below covers the four look-ups alone.
    // Together they add one error, not one each.
    loader.TakeErrors();
    EXPECT_EQ(ranked.GetGrade(0), nullptr);
    EXPECT_EQ(ranked.GetMRTGrade(), nullptr);
    EXPECT_EQ(ranked.GetNextSubSection(0), nullptr);
    EXPECT_EQ(ranked.MaxSubSection(), 0u);
    EXPECT_EQ(loader.errors().size(), 1u);
}

TEST_F(HallTablesTest, CareerAwardPacksAreUsedInTurn) {
    Texts({"name;info", "LEAD;%s% ahead, not %s% behind"});
    File("AwardPack", {"id;award_id1;award_value1", "1;11;1", "2;22;1"});
    File("CareerAwardLib", {"id;award_pack1;award_pack2;award_pack3", "5;1;0;2", "6;0"});
    File("Section",
         {"id;npc_id1;npc_id2;npc_id3;assistant_level;awards_id;plot_intro", "101;7;0;9;4;5&6;NO_SUCH_TEXT"});
    File("StarCondition", {"condition_id;condition", "1;LEAD"});
    const auto& career = Read<CareerConfig>();
    const auto goodsOf = [&](uint32_t library, int32_t win) {
        const auto* awards = career.GetGoodsList(library, win);
        return awards ? awards->front().award_id : 0;
    };
    // The 0 in award_pack2 is left out, so library 5 has two packs. Wins 1 and 2 take them in
    // order, and win 3 begins again with pack 1, which holds award 11.
    EXPECT_EQ((Numbers{goodsOf(5, 1), goodsOf(5, 2), goodsOf(5, 3)}), (Numbers{11, 22, 11}));
    // Wins count from 1, so 0 and negative numbers have no award. INT32_MIN is the one number from
    // which not even 1 can be subtracted without overflow. Library 6 lists only a 0, and library 7
    // doesn't exist.
    EXPECT_EQ((Numbers{goodsOf(5, 0), goodsOf(5, INT32_MIN), goodsOf(6, 1), goodsOf(7, 1)}), (Numbers{0, 0, 0, 0}));
    EXPECT_EQ(loader.errors().size(), 1u);

    EXPECT_EQ(career.GetSectionData(101)->npc_id, (Numbers{7, 9}));
    EXPECT_EQ(career.GetSectionData(101)->assistant_level, 4u);
    // An unknown text key gives an empty text, not the key itself.
    EXPECT_EQ(career.GetSectionData(101)->plot_intro, "");
    EXPECT_EQ(*career.GetSectionAllGoodsList(101), (Numbers{5, 6}));
    EXPECT_EQ(career.GetStarConditionString(1, 12), "12 ahead, not 12 behind");
}

TEST_F(HallTablesTest, InvalidNumbersInPlatformPrivilegesAreSkipped) {
    File("PlatformPrivilege", {"id;additions;matchs", "1;2:50;1", "2;2:50&gold:1&3:7;1&all&2"});
    // "gold:1" and "all" are dropped and the entries around them stay. Unlike in the store's
    // consume types, no 0 takes their place. Each column with a bad entry logs one error.
    const auto& second = *Read<PlatformPrivilegeConfig>().GetPlatformPrivilegeDataByID(2);
    EXPECT_EQ(second.Additions.size(), 2u);
    EXPECT_EQ(second.Matchs, (Numbers{1, 2}));
    EXPECT_EQ(loader.errors(), (std::vector<std::string>{"PlatformPrivilege Additions Error At Row : 2",
                                                         "PlatformPrivilege Matchs Error At Row : 2"}));
}

TEST_F(HallTablesTest, ReviewPromptsAreReadByColumnPositionUntilEmptyLine) {
    // Written without Sheet, which would end every line with "\r\n", while this text mixes line
    // ends. The second column has no name, and its cells, such as "note", are passed over.
    loader.files["AppCmt"] =
        "id\t\ttriggerType\ttriggerValue\ttxtContent\n1\tnote\t5\t2&3&x\tASK\r\n2\t\t6\t1\tTOO\n\n3\t\t7\t1\tLOST\n";
    const auto& reviews = Read<AppStoreCmtConfig>();
    EXPECT_TRUE(reviews.Condition(5, 3));
    EXPECT_EQ(reviews.GetTxtContent(5), "ASK");
    EXPECT_EQ(reviews.GetTxtContent(6), "TOO");
    // Row 3 comes after the empty line, so its type is unknown. The result is nullopt rather than
    // an empty text.
    EXPECT_EQ(reviews.GetTxtContent(7), std::nullopt);
}

TEST_F(HallTablesTest, TasksLeadToScreensAndHideInReviewMode) {
    Texts({"name;info", "WIN;Win a match"});
    File("TaskDaily", {"id;title;link;open_appraisal;condition_id1;condition_value1", "1;WIN;2;0;11;3", "2;UNKNOWN;;"});
    // The daily table also has a task 1, with the plain link 2. Here "12:3" means link 12 with the
    // sub-id 3.
    File("TaskSeason", {"id;link", "1;12:3"});
    File("TaskLink", {"ID;UIName", "2;UIHall", "12;UICareer"});
    const auto& tasks = Read<TaskDataConfig>();
    EXPECT_EQ(tasks.GetTaskDailyInfoByID(1)->title, "Win a match");
    EXPECT_EQ(tasks.GetTaskDailyInfoByID(1)->condition.at(0).condition_value, 3u);
    EXPECT_EQ(tasks.GetTaskDailyInfoByID(2)->title, "");
    EXPECT_EQ(tasks.GetTaskLinkUIName(1), "UICareer");  // the season's task has priority
    EXPECT_EQ(tasks.GetTaskLinkSubID(1), 3u);
    EXPECT_EQ(tasks.GetTaskLinkUIName(2), "");

    // The flag is turned on after the table was read, and the same table now answers differently,
    // so look-ups depend on its current value. Task 1 has open_appraisal 0 and disappears; task 2,
    // whose cell is empty, stays.
    CoreConst::IsAppraisalServer = true;
    EXPECT_EQ(tasks.GetTaskDailyInfoByID(1), nullptr);
    EXPECT_NE(tasks.GetTaskDailyInfoByID(2), nullptr);
}

TEST_F(HallTablesTest, SwitchMarkDropsOnlyLaterCellsInTrialAndNameRows) {
    File("Trial", {"day;id;switch;score;showProgress;link", "2;21;;5;0;1", "1;11;;7;x;1", "2;22;#;100;0;no number"});
    const auto& trials = Read<TrialConfig>();
    // The index counts from 1 within a day. Row 22 is the second of day 2, though a row of day 1
    // stands between. It keeps its id because that column comes before the mark.
    EXPECT_EQ(trials.GetTrialDataByIndex(2, 2)->id, 22u);
    // This is 5 + 7. The 100 of row 22 stands behind the mark and doesn't count.
    EXPECT_EQ(trials.GetTotalScore(), 12u);
    EXPECT_EQ(trials.GetTrialDataByIndex(1, 1)->showProgress, 1);
    for (const int32_t index : {3, 0, -1}) EXPECT_EQ(trials.GetTrialDataByIndex(2, index), nullptr);

    // "Crab" stands behind the mark, and the blank cell is no name. That leaves one candidate for
    // the first part, none for the second and one for the third, so only "Swift7" is possible.
    File("name", {"NameBase1;switch;NameBase2;NameBase3", "Swift;#;Crab", " ;;;7"});
    EXPECT_EQ(loader.Read<NameConfig>()->GetName(), "Swift7");
}

TEST_F(HallTablesTest, FirstRowOfDuplicateSignInsAndPassLevelsCounts) {
    File("DaySign", {"current_month;sign_times;sign_award", "1;1;5", "1;1;6", "1;28;7", "2;29;8"});
    File("MonthSign", {"sign_times;sign_award1", "5;1", "5;2"});
    const auto sign = loader.Read<SignConfig>();
    EXPECT_EQ(sign->GetDaySignData(1)->sign_award, 5u);
    EXPECT_EQ(sign->GetSignDays(), 28u);
    // The argument is a position from 0, not a number of sign-ins, which is 5 in both rows.
    EXPECT_EQ(sign->GetMonthSignData(0)->sign_award1, 2u);  // in this table, the last row wins

    File("NewComerSign", {"day;type;awards;append_consume", "1;1;2:100;11:10", "1;2;2:1&3:1", "2;3;x"});
    const auto newcomer = loader.Read<NewComerSignConfig>();
    EXPECT_EQ(newcomer->GetDayAwardNum(1), 100u);
    EXPECT_EQ(newcomer->GetTotalAward(1)->at(1), "3:1");

    File("Pass_award", {"pass_level;pass_awardgroup", "1;7", "2;7", "1;8"});
    const auto pass = loader.Read<PassConfig>();
    EXPECT_EQ(pass->GetPassAwardListByGroup(7).size(), 2u);
    // The third row repeats level 1 and is dropped, and with it the only member of group 8. Such a
    // group gives an empty list.
    EXPECT_TRUE(pass->GetPassAwardListByGroup(8).empty());
}

TEST_F(HallTablesTest, RoleGrowthSkillCostsAndTeamLimitsAreFoundByLevel) {
    File("RoleAddAttri", {"ID;level_interval;weight_interval", "1;1,10&11,20&21;1,50:2,30&1,100"});
    const auto bands = loader.Read<RoleAddAttriConfig>();
    const RoleAddAttri& role = *bands->GetConfigData(1);
    // Levels 1 to 10, 11 to 20 and 21 are the bands 0, 1 and 2. Level 30 is in none and also gives
    // 0, so the index alone doesn't tell a missing band from the first.
    EXPECT_EQ((std::vector{role.GetIndexByLevel(15), role.GetIndexByLevel(21), role.GetIndexByLevel(30)}),
              (std::vector{1, 2, 0}));
    // Weights have "," inside a pair and ":" between pairs, and "&" begins the next band. Band 0
    // is therefore {1: 50, 2: 30}.
    EXPECT_EQ(*role.GetWeightDicByIndex(0)->Find(2), 30u);
    EXPECT_EQ(role.GetWeightDicByIndex(-1), nullptr);

    File("SkillUp", {"id;level;consume;switch", "7;3;2:300", "7;1;2:100&x;#", "7;2;2:200"});
    const auto skills = loader.Read<SkillUpConfig>();
    // Rows are found by level, not by place. The invalid "x" is skipped, and the "#" doesn't drop
    // the cost, whose column comes before the switch.
    EXPECT_EQ(*skills->GetSkillConsume(7, 1)->Find(2), 100u);
    EXPECT_FALSE(skills->GetSkillConsume(7, 4));

    Texts({"name;info", "OPENS;Badges&Skills"});
    File("TeamLevel", {"Level;role_qua_limit;add_hp;tattoo_limit;unlock_icon;unlock_describe;link", "1;2;10;4",
                       "2;3;12;5;a&b;OPENS;3:12&5", "3;3;14;6"});
    const auto& levels = Read<TeamLevelConfig>();
    EXPECT_EQ(levels.GetUnLockdata(1), nullptr);
    // The cell holds only the key OPENS. Its translation is split at "&", so one key gives two
    // descriptions.
    EXPECT_EQ(levels.GetUnLockdata(2)->unlock_describe, (std::vector<std::string>{"Badges", "Skills"}));
    EXPECT_EQ(levels.GetUnLockdata(2)->subId, (Numbers{12, 0}));
    // Levels 2 and 3 both have the limit 3, and the lower one is returned.
    EXPECT_EQ((Numbers{levels.GetQualityLimitLevel(3), levels.GetAddHp(2), levels.GetAddHp(4)}), (Numbers{2, 12, 0}));
    // Level 4 has no row. The fallback depends on the column: 1 for tattoos, 0 for HP.
    EXPECT_EQ((Numbers{levels.GetMaxTattoo(2), levels.GetMaxTattoo(4), levels.GetMaxHP(4)}), (Numbers{5, 1, 0}));
}

TEST_F(HallTablesTest, PricesAreListsOfPairs) {
    File("GoodsCompose", {"dest;src;costing", "9;1:1;2:5", "9;101:2&102:1;"});
    const auto recipes = loader.Read<GoodsComposeNewConfig>();
    // The second recipe replaces the first as a whole, so its empty costing doesn't keep the
    // earlier "2:5".
    EXPECT_EQ(TextOf(&recipes->GetBaseConfig(9)->needIDs), "101:2 102:1 ");
    EXPECT_TRUE(recipes->GetBaseConfig(9)->costIDs.empty());

    File("FashionMaker", {"id;make_stuff;make_consume;decompose_consume", "5;101,2&102,3;2,500;101", "5;7,7"});
    const auto maker = loader.Read<FashionMakerConfig>();
    EXPECT_EQ(maker->GetStuffByID(5).at(1).value, 3u);
    EXPECT_EQ(maker->GetMakeCostByID(5).at(0).value, 500u);
    // "101" has no amount and is left out of the list. An unknown id gives an empty list too.
    EXPECT_TRUE(maker->GetDecomposeCostByID(5).empty() && maker->GetStuffByID(6).empty());

    File("CorpsGrade", {"grade;task_awards", "3;1:100&7", "3;2:50"});
    // The first row counts. A pair without ":" isn't dropped here: "7" appears as 0:0.
    EXPECT_EQ(TextOf(loader.Read<CorpsGradeConfig>()->GetCorpsTaskAwardsByGrade(3)), "1:100 0:0 ");

    File("BadgeSlot", {"id;level_1;level_2;level_3", "4;1:1;1:1;1:1", "4;9001:10;9002:20;9003:40"});
    const auto slots = loader.Read<BadgeSlotConfig>();
    const BadgeSlotBaseConfig& slot = *slots->GetConfig(4);
    // The total for level 2 is 20 + 40 = 60. It adds the debris from that level up to the last
    // one; from the first level up to it would be 30.
    EXPECT_EQ((Numbers{slot.GetGoodsId(2), slot.GetDebrisNum(3), slot.GetDebrisNum(6), slot.GetTotalDebrisNum(2)}),
              (Numbers{9002, 40, 0, 60}));

    File("RoleLevel",
         {"Level;passive_skill_limit1;passive_skill_limit2;formula;factor", "1;3;x;2:300&7&4011:1;1,200.5"});
    const auto levels = loader.Read<RoleLevelConfig>();
    // The "x" becomes 0 and keeps its place. In the formula, however, "7" has no amount and is
    // dropped, which makes 4011 the second item.
    EXPECT_EQ(levels->configs.Find(1)->skill_limit, (Numbers{3, 0}));
    EXPECT_EQ(levels->GetItem(1)->at(1).goodId, 4011u);
    EXPECT_EQ(levels->GetMaxExp(2), 32767u);
    // The comma in "1,200.5" parts the thousands. Level 2 has no row and gets the neutral factor
    // 1.
    EXPECT_EQ((std::vector{levels->GetFactor(1), levels->GetFactor(2)}), (std::vector{1200.5f, 1.0f}));
}

TEST_F(HallTablesTest, DuplicateKeyStopsReadingAndKeepsEarlierRows) {
    File("RoleShop", {"ID;position_team;discount_end", "1;1:1001&2:1002&3;", "1", "2"});
    const auto shop = loader.Read<RoleShopConfig>();
    EXPECT_EQ((Numbers{shop->GetConfig(1)->GetPosRoleID(2), shop->GetConfig(1)->GetPosRoleID(3)}), (Numbers{1002, 0}));
    // Row 2 has a new key, but reading ended at the duplicate before it.
    EXPECT_EQ(shop->GetConfig(2), nullptr);

    File("RoleGrade", {"id;grade", "12;3", "12;5", "1;23", "12;9"});  // rows 1 and 3 have the same joined key, 123
    const auto grades = loader.Read<RoleGradeConfig>();
    EXPECT_EQ(grades->GetConfig(123)->id, 12u);
    // Grade 5 comes from the key 125. The row "12;9" stands after the duplicate, so its 9 isn't
    // seen.
    EXPECT_EQ(grades->GetMaxGrade(), 5u);

    File("RoleGift", {"id;role1;role2;role3", "1;7;8", "1;9"});
    EXPECT_EQ(*loader.Read<RoleGiftConfig>()->GetRoleGiftList(1), (Numbers{7, 8}));
    EXPECT_EQ(loader.errors().size(), 3u);
}

TEST_F(HallTablesTest, RangesIncludeBothEnds) {
    File("LadderLevel", {"level;score_start;score_end", "1;0;999", "2;900;1999"});
    File("LadderSeason", {"season;start_time", "1;2019-03-01 05:00:00"});
    const auto ladder = loader.Read<LadderConfig>();
    // Both rows cover 900 to 999. The first that fits is taken, so level 2 in effect begins at
    // 1000.
    EXPECT_EQ((Numbers{ladder->GetLevelByScore(999)->level, ladder->GetLevelByScore(1000)->level}), (Numbers{1, 2}));
    EXPECT_EQ(ladder->GetLevelByScore(2000), nullptr);
    const LadderSeason& season = *ladder->GetSeason(1);
    EXPECT_EQ((Numbers{season.startYear, season.startMonth, season.startDay}), (Numbers{2019, 3, 1}));

    File("Lottery", {"type;level_min;level_max;goods_id", "1;1;10;5", "1;11;99;6"});
    const auto lottery = loader.Read<LotteryConfig>();
    EXPECT_EQ((Numbers{lottery->GetLottery(1, 10)->goods_id, lottery->GetLottery(1, 11)->goods_id}), (Numbers{5, 6}));
    EXPECT_EQ(lottery->GetLottery(1, 100), nullptr);

    File("EffectLevel", {"goodsid;effectLevel;countrange", "5;1;1&9", "5;2;10&99"});
    File("FirstBoxWin", {"id;win_count", "1;3", "2;1", "3;3"});
    // This table is made from two files, EffectLevel and FirstBoxWin, so both have to be set
    // first.
    const auto boxes = loader.Read<FirstBoxWinConfig>();
    EXPECT_EQ(boxes->GetFirstWinEffectConfig(5, 10)->level, 2u);
    EXPECT_EQ(boxes->GetFirstWinEffectConfig(5, 100), nullptr);
    EXPECT_EQ(boxes->GetFirstBoxWinDataConfig(3).at(1).id, 3u);

    File("FreeLimitTime", {"id;scores", "1;100&500", "2;100&500&900"});
    const auto limits = loader.Read<FreeLimitTimeConfig>();
    // Of two scores, the second is the limit. Row 2 has three scores and gets 0.
    EXPECT_EQ((Numbers{limits->GetCfg(1)->maxLimit, limits->GetCfg(2)->maxLimit}), (Numbers{500, 0}));
}

TEST_F(HallTablesTest, MainTasksAndActivityChestsDependOnLevel) {
    File("TaskMain",
         {"id;type;precondition_id1;precondition_value1;award_id", "1;6;1;10;71", "2;5;1;10;72", "3;6;4;20;73", "4;6"});
    const auto& tasks = Read<TaskDataConfig>();
    ASSERT_EQ(tasks.GetTaskLevelListByLevel(10).size(), 1u);
    EXPECT_EQ((Numbers{tasks.GetTaskLevelAwardID(2), tasks.GetTaskLevelAwardID(3), tasks.GetTaskLevelAwardID(4)}),
              (Numbers{72, 0, 0}));
    // The first call finds the 20 although the precondition has the id 4; the second gives 0 for
    // the same task.
    EXPECT_EQ((Numbers{tasks.GetConditionValue(3, 1), tasks.GetTaskPreConditionValueById(3)}), (Numbers{20, 0}));

    File("Activity", {"type;id;level_range;awards", "1;2;10&x&20;3&4&x", "1;2;1;1"});
    const auto chests = loader.Read<ActivityConfig>();
    // Invalid numbers are skipped, and the last valid award is kept, so "3&4&x" gives 4. The
    // repeated key doesn't change the row.
    EXPECT_EQ(chests->GetActivityData(1, 2)->level, (Numbers{10, 20}));
    EXPECT_EQ(chests->GetActivityData(1, 2)->awards, 4u);
}

TEST_F(HallTablesTest, PortraitsAreShownByChannelAndReviewMode) {
    File("HeadIcon", {"ID;ShowCondition;OpenAppraisal", "1;0;0", "2;3;1", "3;4;1"});
    const auto portraits = loader.Read<HeadIconConfig>();
    // Asks the table again on each call, since the channel and the appraisal flag are set after
    // reading.
    const auto shown = [&] {
        Numbers ids;
        const auto icons = portraits->GetHeadIconConfig();
        for (const HeadIconData& icon : *icons) ids.push_back(icon.ID);
        return ids;
    };
    ClientStatus::Instance().channel_id = 3;
    EXPECT_EQ(shown(), (Numbers{1, 2}));
    CoreConst::IsAppraisalServer = true;
    EXPECT_EQ(shown(), (Numbers{2}));

    File("PlayerIcon", {"note;ID;sprite", "first;101;head_101", "second;101;other"});
    EXPECT_EQ(*loader.Read<PlayerIconConfig>()->GetIconByID("101"), "head_101");
}

TEST_F(HallTablesTest, EntertainmentModesFromPlatformAreSortedBySequence) {
    // These rows don't come from a file. The list is null until InitConfig hands them over.
    EntertainmentCConfig modes;
    EXPECT_EQ(modes.GetAllConfig(), nullptr);
    modes.InitConfig({{.sequence = 3}, {.sequence = 1}});
    EXPECT_EQ(modes.GetAllConfig()->at(0).sequence, 1u);
}

TEST_F(HallTablesTest, TablesOutsideLoadGroupsAreReadFromXml) {
    // Builds a file with a single row, whose elements are named after the columns. XML reserves
    // "&", so the cells below have to escape it.
    const auto line = [](std::string_view cells) { return Format("<Data><Line>{0}</Line></Data>", cells); };
    loader.files["QualityAttrCor"] = line("<ID>7</ID><quality>2</quality><consume>2:5</consume><factor>1.5</factor>");
    const auto qualities = loader.Read<QualityAttrCorConfig>();
    EXPECT_EQ(TextOf(qualities->GetConsume(7, 2)), "2:5 ");
    EXPECT_EQ((std::vector{qualities->GetFactor(7, 2), qualities->GetFactor(7, 3)}), (std::vector{1.5f, 1.0f}));

    loader.files["StarAttr"] = line("<ID>7</ID><star>1</star><attrs>3:10&amp;4:20</attrs>");
    EXPECT_EQ(TextOf(loader.Read<StarAttrConfig>()->GetAttr(7, 1)), "3:10 4:20 ");

    loader.files["Map"] = line("<id>4</id><squad_ids>1&amp;2</squad_ids>");
    const auto& groups = Read<MapConfig>();
    EXPECT_EQ(groups.GetMapGroupDataByID(4)->groupIDs, (Numbers{1, 2}));
    Numbers page = {1, 2, 3, 4, 5, 6, 7};
    // The list is arranged in place: the second and third numbers change places and the others
    // stay.
    groups.SortMapList(page);
    EXPECT_EQ(page, (Numbers{1, 3, 2, 4, 5, 6, 7}));
}

}  // namespace
}  // namespace hc
