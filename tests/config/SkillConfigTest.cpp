/*
 * Checks SkillConfig from its cell parsers up to the linked tables. The first tests deal with
 * input keys and with clips for each input and hand. SkillTableTest then loads actions, skills,
 * levels, slots and effects together, because skills point to their actions and levels. The tests
 * show which bad pieces are skipped, which are logged and which end the reading.
 */
#include "matchcore/config/SkillConfig.h"

#include <gtest/gtest.h>

#include "matchcore/config/AttrNameConfig.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

using Errors = std::vector<std::string>;

// Writes an input as one line of text, so that a failed comparison shows all its fields.
std::string Show(const SkillInput& input) {
    return Format("{0} {1} {2} {3}..{4}", input.inputType, input.moveDir, input.cmd, input.moveAngleRange.x,
                  input.moveAngleRange.y);
}

TEST(SkillKeyTest, ParsesStickDirectionAndButton) {
    struct Case {
        const char* cell;
        Errors inputs;
    };
    // A slash separates alternatives. Each has a stick part before the plus sign (base, direction
    // and perhaps an angle range) and a button after it. A number alone is just a button. Without
    // a button the command is Null, while the unreadable button "x" gives None.
    for (const Case& c : {
             Case{"", {}},
             Case{"7", {"eJoyStick eNone Pass 0..0"}},
             Case{"basket&forward+1/7", {"eBasket eForward Shoot 0..0", "eJoyStick eNone Pass 0..0"}},
             Case{"world&left&-45~45", {"eJoyStick eLeft Null -45..45"}},
             Case{"other&right+x", {"eBasket eRight None 0..0"}},
         }) {
        Errors inputs;
        for (const SkillInput& input : SkillConfig::ParseKey(c.cell)) inputs.push_back(Show(input));
        EXPECT_EQ(inputs, c.inputs) << c.cell;
    }
    // A stick part with only one piece is an error, even if that piece is a valid direction.
    EXPECT_THROW(SkillConfig::ParseKey("forward+1"), FormatError);

    FakeLoader log;
    // An unknown direction, by contrast, is only logged and becomes eNone, so the input can still
    // be used.
    EXPECT_EQ(SkillConfig::ParseKey("basket&up+1")[0].moveDir, EDirection::eNone);
    EXPECT_EQ(log.errors(), Errors{"invalid move dir type"});
}

TEST(SkillKeyTest, OnlyDirectionAndCommandMakeInputsTheSame) {
    const SkillInput a{.moveDir = EDirection::eNull, .inputType = InputDirType::eBasket, .cmd = Command::Shoot};
    const SkillInput b{.cmd = Command::Shoot};
    EXPECT_EQ(a, b);
    // Equal inputs need equal hashes, because a hash table would otherwise miss a key that
    // compares equal.
    EXPECT_EQ(std::hash<SkillInput>()(a), std::hash<SkillInput>()(b));
    EXPECT_NE(b, SkillInput{.cmd = Command::Pass});
}

TEST(SkillActionTest, ClipsGoByTheMatchedInputAndTheHand) {
    FakeLoader files = {{"SkillAction", "id\taction_id\r\n1\tjump/L:hookL&R:hookR\r\n2\t\r\n"}};
    const auto table = files.Read<SkillConfig>();
    const SkillAction& action = *table->actions.Find(1);
    // The slash separates the clips by index of the matched input. "jump" has no hand and serves
    // both, while the second entry names a clip for each hand. The argument true means the right
    // hand.
    EXPECT_EQ(action.ClipFor(0).For(true), Name("jump"));
    EXPECT_EQ(action.ClipFor(1).For(true), Name("hookR"));
    EXPECT_EQ(action.ClipFor(1).For(false), Name("hookL"));
    // An index beyond the list falls back to the first entry.
    EXPECT_EQ(action.ClipFor(5).For(false), Name("jump"));
    EXPECT_EQ(action.clipNames, (std::vector<Name>{Name("jump"), Name("hookL"), Name("hookR")}));
    EXPECT_TRUE(table->actions.Find(2)->ClipFor(0).For(true).empty());
    // A shot without a `block_key` has the direction eNull here. No block matches it, because a block without a
    // direction has eNone.
    EXPECT_EQ(action.block_key.moveDir, EDirection::eNull);
}

// Holds a small set of linked tables. Tests may change the texts in files before they call Load.
// The reference that Load returns is valid until the destructor destroys the registry.
class SkillTableTest : public testing::Test {
protected:
    const SkillConfig& Load() {
        // AttrNameConfig is needed too, because skill levels name attributes by id and are looked
        // up by symbol: 11 becomes "block".
        files.Register<AttrNameConfig, SkillConfig>();
        return *ConfigManager::GetConfig<SkillConfig>();
    }
    ~SkillTableTest() override { ConfigManager::Destroy(); }

    FakeLoader files = {
        {"AttrName", "ID\tsymbol\r\n11\tblock\r\n"},
        {"SkillAction", "id\tplay_key\tinterrupt\r\n0\t1\t\r\n12\t1\t3:0&0:7\r\n13\t1\t\r\n"},
        {"SkillAttr",
         "id\tactions\ttype\tsubtype\tactiontype\tuse_area\tgroup\tname\tswitch\r\n"
         "5\t12/x/99\t1\t1\t1\t2&x&3\t4:2\tfirst\t\r\n"
         "5\t13\t1\t1\t1\t\t4:1\tsecond\t\r\n"
         "6\t13\t1\t?\t1\t\t0\tspecial\t\r\n"
         "7\t13\t1\t1\t1\t\t0\toff\t#\r\n"},
        {"SkillLevel",
         "id\tlevel\tconsume\taddn_attr\tstama\tweight\tspecial_parameter\r\n"
         "5\t2\t2:100&x\t11:30&11:40&bad\t8\t0.5\t5:2.5&6:4.0%&7\r\n"
         "99\t1\t\t\t\t\t\r\n"
         "5\t1\t\t\t\t\t\r\n"},
        {"SkillSlot", "id\tneed_level\tconsume_id1\tconsume_value1\r\n1\t3\t2\t50\r\n"},
        {"SkillEffects", "Effects_id\tEffects_Skeleton\tEffects_Frame\r\n4\t1:HandL&HandR\t3:9\r\n"},
    };
};

TEST_F(SkillTableTest, SkillsKnowTheirActionsAndLevels) {
    const SkillConfig& table = Load();
    const SkillAttr& skill = *table.GetSkill(5);
    // Skill 5 has two rows, and the lookup by id returns the first.
    EXPECT_EQ(skill.name(), "first");
    EXPECT_EQ(skill.command(), Command::Shoot);
    EXPECT_EQ(skill.area, (std::vector<uint32_t>{2, 3}));
    // The cell is "12/x/99". "x" is not a number and no action has the id 99, so only action 12 is
    // linked, without an error.
    ASSERT_EQ(skill.actions.size(), 1u);
    EXPECT_EQ(skill.actions[0]->interrupts[1].id, 7);

    const SkillLevel& level = *skill.GetSkillLevel(2);
    EXPECT_EQ(level.stama, 8u);
    EXPECT_EQ(level.weight, IM::Number::half);
    EXPECT_EQ(level.consumables.size(), 2u);
    // The first value of a repeated attribute stands: 30, not 40.
    EXPECT_EQ(level.additional_attrs.Get(Name("block")), 30u);
    // A plain number such as "5:2.5" is added, while a percent sign as in "6:4.0%" makes it a
    // factor. The piece "7" has no value and is left out.
    EXPECT_EQ(level.parameters.Find(SkillSpecParam::eLayup_dist_min)->paramOp, SkillSpecParamOp::eAdd);
    EXPECT_EQ(level.parameters.Value(SkillSpecParam::eLayup_dist_min), IM::Number::Parts(2, 500));
    EXPECT_EQ(level.parameters.Find(SkillSpecParam::eLayup_dist_max)->paramOp, SkillSpecParamOp::eMulti);
    EXPECT_EQ(level.parameters.Find(SkillSpecParam::eDunk_antiBlock), nullptr);
    // An empty cell still results in one price, with item 0 and amount 0.
    EXPECT_EQ(skill.GetSkillLevel(1)->consumables.size(), 1u);

    EXPECT_EQ(table.GetSlot(1)->consumables[0].consumable_quantity, 50u);
    EXPECT_EQ(table.skillEffectItems.Find(4)->tagPoints, (Errors{"HandL", "HandR"}));
    // Bad pieces in the cells and the level row of the unknown skill 99 are skipped without a
    // message.
    EXPECT_EQ(files.errors(), Errors{});

    EXPECT_EQ(skill.GetSkillLevel(3), nullptr);
    // The row of skill 7 is switched off by #, so the skill counts as missing.
    EXPECT_EQ(table.GetSkill(7), nullptr);
    EXPECT_EQ(files.errors(), (Errors{"【配置有问题】找不到该等级:3，对应的技能:5",
                                      "【配置问题】[SkillAttr]配置文件错误, skill_id : 7 不存在"}));
}

TEST_F(SkillTableTest, ASecondRowOfASkillStillCountsAsBasicAndInItsGroup) {
    const SkillConfig& table = Load();
    // Both rows of skill 5 are basic. Skill 6 is not, because its unreadable subtype "?" makes it
    // a special skill.
    ASSERT_EQ(table.basic_skills.size(), 2u);
    EXPECT_EQ(table.basic_skills[1]->name(), "second");
    // The second row and skill 6 both use action 13.
    EXPECT_TRUE(table.basic_skills[1]->SameAction(table.GetSkill(6)));
    EXPECT_EQ(table.GetSkill(6)->subtype, SkillSubType::SPEC);
    const auto& group = *table.GetSkillGroupInfo(4);
    // A group is sorted by order, not by row: "second" with 4:1 comes before "first" with 4:2.
    EXPECT_EQ(group[0]->order, 1u);
    EXPECT_EQ(group[1]->order, 2u);
}

TEST_F(SkillTableTest, RepeatedLevelStopsParsingAtItsRow) {
    files.files["SkillLevel"] = "id\tlevel\r\n5\t1\r\n5\t1\r\n5\t2\r\n";
    EXPECT_EQ(Load().GetSkill(5)->levels.size(), 1u);
    ASSERT_EQ(files.errors().size(), 1u);
    EXPECT_EQ(files.errors()[0].substr(0, 18), "SkillLevel, line 3");
}

TEST(SkillSoundTest, PiecesThatCantBeReadAreLoggedAndSkipped) {
    FakeLoader log;
    SkillAttr skill;
    // "eNothing" is no event and "x" is no number, which makes two errors. The empty piece between
    // the two & signs is skipped without one. An event may also be given by number: 12 is eSteal.
    SkillConfig::ParseSoundEvents(skill, "eShoot:3&eNothing:1&eDunk:x&&12:5");
    ASSERT_EQ(skill.sound_evts.size(), 2u);
    EXPECT_EQ(*skill.sound_evts.Find(AnimEvent::eShoot), 3);
    EXPECT_EQ(*skill.sound_evts.Find(AnimEvent::eSteal), 5);
    EXPECT_EQ(log.errors().size(), 2u);
}

}  // namespace
}  // namespace hc
