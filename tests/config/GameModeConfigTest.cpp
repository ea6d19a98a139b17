/*
 * Reads the GameMode and ComboBonus tables with malformed, repeated and unordered cells, and
 * checks which of them count. The look-ups go by mode id, and by match type and combo.
 */
#include "matchcore/config/GameModeConfig.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

using enum core::PositionType;

// Parts of a list that are empty or not a number are skipped, so "1001&abc&1002" gives two ids and
// the double & adds no skill. The PF cell "nobody" becomes 0 and isn't counted by GetNpcNum, and
// neither are the unmapped ids.
TEST(GameModeConfig, ReadsOpponentsAndSkillChances) {
    FakeLoader files = {{"GameMode",
                         "id\tlevel\tMatch_Type\tnpc_PF\tnpc_C\tunmapped_npc1\tunmapped_npc2\tskill_prob\tswitch\r\n"
                         "7\t2\t4\tnobody\t10003\t\t1001&abc&1002\t3001:0.5&&3002:0.25\t\r\n"
                         "7\t1\t1\t1\t1\t1\t1\t\t\r\n"
                         "8\t1\t1\t1\t1\t1\t1\t\t#\r\n"}};
    const auto table = files.Read<GameModeConfig>();
    const GameMode* mode = table->GetGameMode(7);
    ASSERT_NE(mode, nullptr);
    EXPECT_EQ(mode->level, MatchLevel::Normal);  // the first row of an id wins
    EXPECT_EQ(mode->GetMappedNPC(PT_PF), 0u);
    EXPECT_EQ(mode->GetMappedNPC(PT_C), 10003u);
    EXPECT_EQ(mode->GetNpcNum(), 1u);
    // Index 1 is the column unmapped_npc2.
    EXPECT_EQ(mode->unmappedNPC[1], (std::vector<uint32_t>{1001, 1002}));
    ASSERT_EQ(mode->skillProbs.size(), 2u);
    EXPECT_EQ(*mode->skillProbs.Find(3002), 0.25f);
    EXPECT_EQ(table->GetGameMode(8), nullptr);
}

// The steps of a match type must rise. A row that isn't above the last step is ignored, such as
// the second 4/5 after 4/10, so a combo of 9 still gets 0.3. Below the first step, or for a type
// without rows, the bonus is 0.
TEST(GameModeConfig, ComboBonusIsThatOfHighestStepReached) {
    FakeLoader files = {{"ComboBonus",
                         "type\tcombo\tbonus_ratio\r\n"
                         "4\t2\t0.1\r\n4\t5\t0.3\r\n4\t10\t0.5\r\n4\t5\t0.9\r\n"
                         "5\t8\t0.8\r\n5\t3\t0.3\r\n"}};
    const auto table = files.Read<GameModeConfig>();
    const auto bonus = [&](int type, uint32_t combo) {
        return table->GetComboBonus(static_cast<core::MatchType>(type), combo);
    };
    const std::pair<uint32_t, float> steps[] = {{1, 0},    {2, 0.1f},  {4, 0.1f}, {5, 0.3f},
                                                {9, 0.3f}, {10, 0.5f}, {99, 0.5f}};
    for (const auto& [combo, ratio] : steps) EXPECT_EQ(bonus(4, combo), ratio) << combo;
    EXPECT_EQ(bonus(5, 4), 0);  // the step for 3 is ignored, because it follows a higher one
    EXPECT_EQ(bonus(6, 4), 0);
}

// The second row has no type cell, which logs one error and ends parsing. The first row is kept,
// and the valid third one isn't reached.
TEST(GameModeConfig, ComboBonusWithoutMatchTypeStopsParsing) {
    FakeLoader files = {{"ComboBonus", "combo\ttype\r\n1\t4\r\n2\r\n3\t4\r\n"}};
    const auto table = files.Read<GameModeConfig>();
    EXPECT_EQ(table->comboBonus.At(0).second.size(), 1u);
    EXPECT_EQ(files.TakeErrors().size(), 1u);
}

}  // namespace
}  // namespace hc
