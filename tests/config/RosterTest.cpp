// Tests the tables of players: roles, computer players, body shapes, clothing, and the attributes that result from
// them.
#include <gtest/gtest.h>

#include "matchcore/config/AIConfig.h"
#include "matchcore/config/AttrDataConfig.h"
#include "matchcore/config/AttrHelper.h"
#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/FashionConfig.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/config/QualifyingConfig.h"
#include "matchcore/config/RoleShapeConfig.h"
#include "matchcore/config/SkillConfig.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

using Errors = std::vector<std::string>;

// Joins the pairs in the order of the container, each followed by a space, so one string
// comparison covers ids, values, order and missing entries.
std::string Show(const AttrValues& values) {
    std::string text;
    for (const auto& [id, value] : values) text += Format("{0}:{1} ", id, value);
    return text;
}

TEST(AttrNameTest, FirstRowWinsForRepeatedIdOrSymbol) {
    FakeLoader files = {{"AttrName",
                         "ID\ttype\tsymbol\tname\tdisplay\tmax_point\ttype_new\r\n"
                         "5\t258\tpass\tPass\t0\t90\t7\r\n"
                         "5\t1\tblock\tBlock\t1\t80\t7\r\n"
                         "6\t1\tpass\tOther\t1\t80\t8\r\n"}};
    const auto table = files.Read<AttrNameConfig>();
    // Ids and symbols are indexed separately, and each index keeps its first row. Id 5 therefore
    // means "pass", while "block" from the second row with id 5 can still be found by symbol. The
    // third row has a new id, but its symbol "pass" stays with the first.
    EXPECT_EQ(table->GetAttrSymbol(5), Name("pass"));
    EXPECT_EQ(table->GetTypeBySymbolById(5), AttributeType::HEDGING);
    EXPECT_EQ(table->GetAttrData(Name("block"))->max_point, 80u);
    EXPECT_EQ(table->GetAttrName(Name("pass")), "Pass");
    EXPECT_TRUE(table->isHide(5));
    // The grouping by type_new keeps both rows with id 5, although the lookup by id knows only
    // one.
    EXPECT_EQ(table->GetDataByType(7).size(), 2u);
    EXPECT_EQ(files.TakeErrors(), Errors{});

    // Unknown keys give fallback values instead of failing: 1 as the maximum, 0 as the id. Both
    // are logged, but the empty list for a type is not. The value 1 occurs in the column type, not
    // in type_new, which is the one this lookup uses.
    EXPECT_EQ(table->GetMaxPointByID(9), 1u);
    EXPECT_EQ(table->GetIdByName(Name("luck")), 0u);
    EXPECT_TRUE(table->GetDataByType(1).empty());
    EXPECT_EQ(files.errors(), (Errors{"[AttrName]配置文件错误, id:9 不存在", "[AttrName]配置文件错误， luck 不存在"}));
}

TEST(BaseDataTest, ReadsRolesAndLogsInvalidCells) {
    // Role 7 mixes good and bad pieces in its list cells, the first role 8 has a bad pose and
    // date, the second repeats its id, and role 9 is switched off.
    FakeLoader files = {{"RoleBase",
                         "ID\tdisplay\topen_shoot_rate\tattrs\tgoal_pose\tstart_time\trecruit_consume\ttalent\t"
                         "role_skill\tmvp_action\tswitch\r\n"
                         "7\t\t1:0.5&3:0.25&5:2&9:1\t1:100&1000:7&1:5&x\t\t1970-01-02 00:00:00\t@1:200\t3:1.5\t"
                         "11:2&12&13:4\ta&b&c:d\t\r\n"
                         "8\t1\t\t\tpose\tabc\t2:5&2:6\t\t\t\t\r\n"
                         "8\t1\t\t\ta:b\t\t\t\t\t\t\r\n"
                         "9\t1\t\t\ta:b\t\t\t\t\t\t#\r\n"}};
    const auto table = files.Read<BaseDataConfig>();
    const RoleBaseData& role = *table->GetConfigData(7);
    EXPECT_EQ(role.open_shoot_rate[1], IM::Number::half);
    EXPECT_EQ(role.open_shoot_rate[3], IM::Number::Parts(0, 250));
    // A rate of 2 for position 5 is stored as zero, and no error is logged for it.
    EXPECT_EQ(role.open_shoot_rate[5], IM::Number::zero);
    // The first value of a repeated id stands, so 1:5 is dropped, and so is the unreadable "x".
    // The symbol list below also leaves out id 1000.
    EXPECT_EQ(Show(role.attrs), "1:100 1000:7 ");
    EXPECT_EQ(Show(role.attrs_symbol), "1:100 ");
    // An empty cell gives this default pair. The cell "pose" of role 8 is not empty but lacks the
    // part after the colon, so it is logged instead.
    EXPECT_EQ(role.goal_pose, (Errors{"posGoal", "UIidle"}));
    EXPECT_EQ(role.startTime, 0);
    EXPECT_EQ(role.recruit_consume_string, "1:200");
    EXPECT_EQ(role.talent_value, IM::Number::Parts(1, 500));
    // The piece "12" has no level and is skipped, which leaves the levels of 11 and 13.
    EXPECT_EQ(role.GetTrainingSkillLevel(), (std::vector<uint32_t>{2, 4}));
    // A colon separates sequences and & separates the actions in one. "a&b&c" has a first action
    // and two others, while "d" stands alone and is logged as an error.
    ASSERT_EQ(role.mvpAnimation.size(), 1u);
    EXPECT_EQ(role.mvpAnimation[0].others, (Errors{"b", "c"}));

    EXPECT_EQ(table->GetRoleIdList(0), std::vector<uint32_t>{8});  // a role without a valid date is already available
    // Roles 7 and 8 remain, since the repeated 8 and the switched-off 9 are not stored.
    EXPECT_EQ(table->roleBaseDatas.size(), 2u);
    EXPECT_EQ(files.errors(), (Errors{"Error Animation Sequence : d", "此进球秀动作缺少对接动作：ID是8",
                                      "球员配置的开始时间不对，当前为：abc，正确配置格式应该为：YYYY-MM-DD hh:mm:ss"}));
}

TEST(BaseDataTest, HiddenRolesDontExistWhileTheProgramIsUnderReview) {
    FakeLoader files = {{"RoleBase", "ID\tposition\topen_appraisal\r\n1\t3\t0\r\n2\t4\t1\r\n"}};
    // The flag is global, so it is reset right after reading to keep other tests unaffected. The
    // lookups below run with the flag off and still miss role 1, which shows that the filter works
    // while the table is read.
    CoreConst::IsAppraisalServer = true;
    const auto table = files.Read<BaseDataConfig>();
    CoreConst::IsAppraisalServer = false;
    // Role 1 has open_appraisal 0 and is left out, and a missing role has position 0.
    EXPECT_EQ(table->GetPosition(1), 0);
    EXPECT_EQ(table->GetPosition(2), 4);
}

// Base for tests that put tables into the global ConfigManager. The destructor removes them even
// if an assertion ends the test early, so that no table reaches the next test.
class RegistryTest : public testing::Test {
protected:
    ~RegistryTest() override { ConfigManager::Destroy(); }
};

TEST_F(RegistryTest, ComputerPlayersHaveARecordAndAttributes) {
    FakeLoader files = {
        {"NPC",
         "NPC_ID\tname\tlevel\tskill\tattrs\tbias\tability\r\n"
         "10001\tPogo\t30\t3001:2&3002&x:1\t1:100&2&1:3\t4\t77\r\n"
         "10001\tOther\t31\t\t\t\t1\r\n"},
        {"NPCmodify", "level\tattack\tdefence\r\n10\t7&0.5\t\r\n10\t1\t1\r\n"},
        {"AIName", "name\r\nTuba\r\n"},
    };
    files.Register<NPCDataConfig, AIConfig>();
    const auto& table = *ConfigManager::GetConfig<NPCDataConfig>();
    // A skill needs an id and a level that are both numbers, so "3002" and "x:1" are skipped.
    EXPECT_EQ(table.GetConfigData(10001)->skills, std::vector<uint32_t>{3001});
    // The second row with id 10001 is dropped as a whole: level, ability and name all come from
    // the first, and "Other" is not a known name.
    EXPECT_EQ(table.GetNPCAttrData(10001)->level, 30u);
    EXPECT_EQ(table.GetNPCAttrData(10001)->bias, 4u);
    EXPECT_EQ(Show(table.GetNPCAttrData(10001)->attrs), "1:100 ");
    EXPECT_EQ(table.GetNpcAbility(10001), 77u);
    // Only "7&0.5" becomes a modifier of level 10. The empty defence cell and the second row add
    // none.
    ASSERT_EQ(table.NPCmodify.Find(10)->size(), 1u);
    EXPECT_EQ((*table.NPCmodify.Find(10))[0].basic, 7u);
    EXPECT_TRUE(table.ExistNPC("Pogo"));
    // This name comes from the AIName text, so AIConfig has to be registered as well.
    EXPECT_TRUE(table.ExistNPC("Tuba"));
    EXPECT_FALSE(table.ExistNPC("Other"));

    // Drops what was logged so far, so that the check below sees only the message of the failed
    // lookup.
    files.TakeErrors();
    EXPECT_EQ(table.GetName(5), "");
    EXPECT_EQ(files.errors(), Errors{"【配置问题】 没有找到 ID=5 ， 配置文件[NPC]"});
}

TEST_F(RegistryTest, LadderOpponentCombinesPositionAttributesAndRobotTeam) {
    FakeLoader files = {{"RoleBase", "ID\tposition\r\n7\t3\r\n"},
                        {"AttrName", "ID\tsymbol\r\n1\tshoot_near\r\n11\tblock\r\n12\tcross_speed\r\n"}};
    // Position 3 matches role 7 and level 5 matches the requested level, so this record is the one
    // to be found for the opponent.
    const NPCproperty base{.position = 3, .level = 5, .attrs = {}};

    files.Register<NPCDataConfig, BaseDataConfig, AttrNameConfig>();
    ConfigManager::GetConfig<NPCDataConfig>()->TourNpcs = {base};
    files.TakeErrors();
    // Without the ladder's table the lookup returns no value and logs, instead of failing.
    EXPECT_FALSE(ConfigManager::GetConfig<NPCDataConfig>()->GetQualifyingNPCAttrData(7, 5).has_value());
    EXPECT_FALSE(files.TakeErrors().empty());  // the ladder's table is not registered

    // Registers the tables anew, this time with the ladder. The reference is therefore fetched
    // again and TourNpcs is filled again.
    files.Register<NPCDataConfig, BaseDataConfig, AttrNameConfig, QualifyingConfig>();
    auto& table = *ConfigManager::GetConfig<NPCDataConfig>();
    RobotTeam robots;
    robots.rank_min = robots.rank_max = robots.level = 5;
    robots.basic = 20;
    robots.hedging = 1.5f;
    ConfigManager::GetConfig<QualifyingConfig>()->RobotPlayerData = {robots};
    table.TourNpcs = {base};
    for (const auto& [id, value] : {std::pair{1, 100}, {11, 41}, {12, 9}}) {
        table.TourNpcs[0].attrs.attrs.InsertUnique(static_cast<uint32_t>(id), static_cast<uint32_t>(value));
    }
    const auto data = table.GetQualifyingNPCAttrData(7, 5);
    ASSERT_TRUE(data.has_value());
    // The robot team's basic value of 20 is added to shoot_near (100 + 20 = 120) and block (41 +
    // 20 = 61), while cross_speed stays at 9.
    EXPECT_EQ(Show(data->attrs), "1:120 11:61 12:9 ");
    EXPECT_FALSE(table.GetQualifyingNPCAttrData(7, 6).has_value());
}

TEST(RoleShapeTest, ColumnsNameTheirBodyParts) {
    FakeLoader files = {{"RoleShape", "note\trole_shape_id\tHeight\tBody\tHair\t4\r\nx\t3\t180\t10001\t\t7\r\n"}};
    const auto table = files.Read<RoleShapeConfig>();
    const RoleShape& shape = *table->GetConfig(3);
    EXPECT_EQ(shape.height, 180u);
    // A body part column may be headed by a name or a number: the column "4" is the shoes. An
    // empty cell counts as 0, and the column "note" is ignored.
    EXPECT_EQ(shape.ToText(), " Body : 10001Hair : 0Shoes : 7");
    EXPECT_EQ(shape.GetPartByFashionId(10001), eBodyPartName::Body);
    // MAX_COUNT stands for "no part wears this id".
    EXPECT_EQ(shape.GetPartByFashionId(9), eBodyPartName::MAX_COUNT);
    // Both 12 and -1 give 0, but only the negative index is logged.
    EXPECT_EQ(shape.GetBodyPartByInt(12), 0u);
    EXPECT_EQ(files.TakeErrors(), Errors{});
    EXPECT_EQ(shape.GetBodyPartByInt(-1), 0u);
    EXPECT_EQ(table->GetConfig(4), nullptr);
    EXPECT_EQ(files.errors(),
              (Errors{"Can't get part of eBodyPartName: -1", "【配置问题】RoleShape role_shape_id=4 没有找到"}));
}

TEST(RobotAttrTest, ASecondSetForTheSameRobotsIsDropped) {
    FakeLoader files = {{"RobotAttr",
                         "min_level\tmax_level\twinning_streak\tposition\tpassive_skill\tactive_skill\r\n"
                         "1\t9\t0\t4\t5&x&6\t7\r\n1\t9\t0\t4\t8\t\r\n1\t9\t1\t4\t\t\r\n"}};
    const auto table = files.Read<AttrDataConfig>();
    // Level range, winning streak and position together identify a set. The second row repeats all
    // four and is dropped although its skills differ, while the third has another streak and
    // stays.
    ASSERT_EQ(table->robotAttrDatas.size(), 2u);
    // Passive skills come before active ones in the joint list, and the unreadable "x" is skipped.
    EXPECT_EQ(table->robotAttrDatas[0].attrData.skills, (std::vector<uint32_t>{5, 6, 7}));
    EXPECT_EQ(files.errors(),
              Errors{"Robot attr config repeating. min_level:1 max_level:9 winning_streak:0 position:PT_PG"});
}

TEST(FashionTest, AnimationsDependOnGenderAndClothesOnBodyType) {
    FakeLoader files = {
        {"Fashion",
         "id\tbelong_role\tgoal_action\tgoal_action_sound\tpoint_fashion\tshape_id1\tbone_id1\tbody_type1\tshape_id2\t"
         "body_type2\tshape_id3\tmvp_action\tmvp_action_sound\tdownStage_action_sound\r\n"
         "1\t0\tposA:idleA\ts0\t1|Spine|Cape|c1&c2,2|Head\tcap\t3&x&4\tMan\that\tMan\tlost\r\n"
         "2\t1001&x\tposA:idleA|posB:idleB\ts1|\t\t\t\t\t\t\t\tbow&idle|wave&idle\tclap|cheer\tsteps\r\n"
         "3\t5\t|posB\t\t\t\t\t\t\t\t\r\n"},
        {"FashionAttr", "attrs_id\tattrs\r\n7\t3:20\r\n8\t3:5\r\n10\t4:x\r\n"},
        {"FashionData", "id\tbind_ids\r\n1\t7&8&9\r\n"},
    };
    const auto table = files.Read<FashionConfig>();
    // "2|Head" has too few parts for a point item. The other message comes from clothing 1, which
    // binds attribute set 9, for which there is no row.
    EXPECT_EQ(files.TakeErrors(),
              (Errors{"外挂时装点配置有问题: 2|Head", "【配置问题】[FashionAttr]配置文件错误, attr_id  : 9 不存在"}));
    const FashionItem& cap = *table->GetConfig(1);
    EXPECT_TRUE(cap.belongRoles.empty());
    EXPECT_EQ(cap.fashion_matchs.size(), 1u);
    // Both shapes are for "Man", and the later one replaces "cap". The third shape has no body
    // type and is not stored.
    EXPECT_EQ(cap.fashion_matchs.Find("Man")->shape_id, "hat");
    EXPECT_EQ(cap.pointsFashion[0].boneColliderList, (Errors{"c1", "c2"}));
    // A single sound serves both genders. Item 2 below has "s1|", whose second place is empty, so
    // gender 2 gets null there.
    EXPECT_EQ(*cap.GetGoalSoundName(2), "s0");

    struct Case {
        uint32_t item;
        int32_t gender;
        const char* pose;
    };
    // Genders 1 and 2 pick the first and second pose, and a single pose serves both. Gender 0
    // finds none for item 2. Item 3 finds none for gender 2, because "posB" lacks its idle part.
    for (const Case& c : {Case{1, 1, "posA"}, {1, 2, "posA"}, {2, 1, "posA"}, {2, 2, "posB"}, {2, 0, ""}, {3, 2, ""}}) {
        const auto* poses = table->GetGoalAnimationPose(c.item, c.gender);
        EXPECT_EQ(poses ? poses->front() : "", c.pose) << c.item << " " << c.gender;
    }
    const FashionItem& suit = *table->GetConfig(2);
    EXPECT_EQ(suit.GetGoalSoundName(2), nullptr);
    EXPECT_EQ(suit.GetMvpFashionAnimation(2)->front().first, "wave");
    EXPECT_EQ(*suit.GetMvpSoundName(2), "cheer");
    EXPECT_EQ(*suit.GetDownStageSoundName(2), "steps");
    // Here the unreadable "x" becomes 0 instead of being skipped as in other lists.
    EXPECT_EQ(*table->GetBelongRoles(2), (std::vector<int32_t>{1001, 0}));
    // Sets 7 and 8 both have attribute 3. The first value stands and they are not added up, so the
    // result is 20, not 25.
    EXPECT_EQ(Show(table->GetFashionData(1)->attrs), "3:20 ");
    EXPECT_EQ(table->GetFashionData(1)->add_attrs, "3:20");
    // Set 10 has no readable attribute and must not be drawn. One draw could miss it by chance,
    // hence the 50 repeats.
    for (int i = 0; i < 50; ++i) EXPECT_NE(table->GetRandomFashionAttr()->attr_id, 10u);
}

// Registers the tables for a whole role calculation and prepares role 7, which tests then equip
// through info. The members below are initialized before the constructor's body runs, so the texts
// are in place when Register needs them.
class RoleAttrsTest : public RegistryTest {
protected:
    RoleAttrsTest() {
        files.Register<AttrNameConfig, SkillConfig, FashionConfig, BaseDataConfig, NPCDataConfig, HedgingConfig>();
        files.TakeErrors();
        info.id = 7;
    }

    // Contests compare attributes 1 and 2. Attribute 21 raises attribute 1, 22 raises none, and 31 multiplies both.
    FakeLoader files = {
        {"AttrName", "ID\ttype\tsymbol\r\n1\t2\ta\r\n2\t2\tb\r\n3\t1\tc\r\n21\t3\tl\r\n22\t3\tk\r\n31\t4\tm\r\n"},
        {"RoleBase", "ID\tattrs\r\n7\t1:50&2:55&3:9\r\n"},
        {"SkillAttr", "id\ttype\r\n4\t0\r\n5\t1\r\n"},
        {"SkillLevel", "id\tlevel\taddn_attr\r\n4\t2\t3:6\r\n5\t1\t3:100\r\n"},
        {"FashionAttr", "attrs_id\tattrs\r\n1\t21:2\r\n2\t31:3\r\n"},
        {"FashionData", "id\tbind_ids\r\n1\t1\r\n2\t2\r\n"},
        {"Hedging",
         "<Hedging factorMin=\"0.5\" factorMax=\"2\">"
         "<HedgeLevelFactor><L id=\"21\" factor=\"0,1\" oppositeID=\"1\"/></HedgeLevelFactor>"
         "<multHedgeAttrFactor><L id=\"31\" factor=\"0,1\" oppositeID=\"1,2\"/></multHedgeAttrFactor></Hedging>"},
    };
    core::RoleInfoCore info;
};

TEST_F(RoleAttrsTest, FightingCapacityIsATenthOfContestAttributes) {
    const AttrData attrs = AttrHelper::GetRoleAttrs(info);
    EXPECT_EQ(Show(attrs.attrs), "1:50 2:55 3:9 ");
    // Attributes 1 and 2 give (50 + 55) / 10 = 10.5. Attribute 3 has another type and doesn't
    // count.
    EXPECT_EQ(attrs.fightingCapacity, IM::Number::Parts(10, 500));
    EXPECT_EQ(AttrHelper::CalcBaseFighting(7), IM::Number::Parts(10, 500));
    files.TakeErrors();
    EXPECT_EQ(AttrHelper::CalcBaseFighting(8), IM::Number::zero);
    EXPECT_EQ(files.errors(), Errors{"cannot find baseFighting for id=8"});
}

TEST_F(RoleAttrsTest, PassiveSkillsAndClothingRaiseAttributes) {
    // Skill 4 is passive, and its level 2 adds 6 to attribute 3: 9 + 6 = 15. Skill 5 has the other
    // type, so its 100 is not added. The empty slot adds nothing.
    info.skill_slot_info = {{.skill_id = 4, .skill_level = 2}, {.skill_id = 5, .skill_level = 1}, {}};
    // Clothing 1 is worn twice but counts once, so attribute 21 is 2, not 4.
    info.fashion_slot_info = {{.goods_id = 1}, {.goods_id = 1}, {.goods_id = 2}};
    info.ext_attrs.InsertUnique(2, 100);
    // Attribute 1 is 50 * (1 + 2 * 0.1), plus 50 * 3 * 0.1 from the multiplier. Attribute 2 begins with the server's
    // 100, which replaces the role's 55.
    EXPECT_EQ(Show(AttrHelper::GetRoleAttrs(info).attrs), "1:75 2:130 3:15 ");
    // Lists all attributes of type 3, even 22, which nothing raises. The multiplier 31 has type 4
    // and is left out.
    EXPECT_EQ(Show(AttrHelper::GetHedgingsLevel(info)), "21:2 22:0 ");
}

}  // namespace
}  // namespace hc
