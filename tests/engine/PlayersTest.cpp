/*
 * Checks the parts that make up a player and his team: the order of the members, attributes,
 * stamina and the blending of animation clips. The tests call these parts directly and advance
 * them by hand, so they can count single updates and single random numbers. Fixed-point numbers
 * make exact comparisons possible.
 */
#include <gtest/gtest.h>

#include "matchcore/config/AttrNameConfig.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/NPCDataConfig.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Stamina.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

std::vector<core::PositionType> PositionsOf(const Team& team) {
    std::vector<core::PositionType> positions;
    for (const Player* player : team) positions.push_back(player->m_position);
    return positions;
}

}  // namespace

TEST(Players, TeamMembersAreSortedByPlayingPosition) {
    using enum core::PositionType;
    MatchSetup setup = ThreeOnThree();
    setup.home.roles = {1001, 1005, 1009};  // a point guard, a small forward, a centre
    ScriptedMatch game(setup);
    EXPECT_EQ(PositionsOf(*game.match.m_homeTeam), (std::vector{PT_C, PT_SF, PT_PG}));
    Team& team = *game.match.m_homeTeam;
    // Each call moves on to the next member and starts again after the last. Asking for the ball
    // holder therefore changes the team, and an extra call would shift all later answers.
    for (const int expected : {0, 1, 2, 0}) EXPECT_EQ(team.GetInitialBallHolder(), team.GetMember(expected));
}

// GetTeamMates() returns the teammates in random order: each comparison of two players draws a random number.
TEST(Players, TeammatesAreReturnedInRandomOrder) {
    ScriptedMatch alone;
    const uint64_t before = alone.draws();
    EXPECT_TRUE(alone.match.m_homeTeam->GetTeamMates(&alone.player(0)).empty());
    // Without teammates there is nothing to compare, so no random number may be used up.
    EXPECT_EQ(alone.draws(), before);

    ScriptedMatch game(ThreeOnThree());
    const Team& team = *game.match.m_homeTeam;
    int swapped = 0;
    for (int i = 0; i < 100; ++i) {
        // A copy of the generator gives the number that the call below is going to draw, without
        // advancing the match's own generator. Two teammates need one comparison and so one draw:
        // above a half they stay in order, otherwise they are swapped.
        IM::Random sameDraw = *game.match.m_random;
        const uint64_t drawn = game.draws();
        const std::vector<Player*> mates = team.GetTeamMates(team.GetMember(0));
        EXPECT_EQ(game.draws(), drawn + 1);
        const bool isInOrder = sameDraw.value() > IM::Number::half;
        EXPECT_EQ(mates, (std::vector{team.GetMember(isInOrder ? 1 : 2), team.GetMember(isInOrder ? 2 : 1)}));
        swapped += !isInOrder;
    }
    // The bounds are wide, because this only has to show that both orders occur.
    EXPECT_GT(swapped, 20);
    EXPECT_LT(swapped, 80);
}

TEST(Players, EnhancementFactorRaisesContestAttributes) {
    ScriptedMatch game;
    Player& player = game.player(0);
    const AttrNameConfig& names = game.match.tables->attrNames;
    const Name speed("speed");
    const Name strength("strength");
    ASSERT_EQ(names.GetAttrData(strength)->type, AttributeType::HEDGING);
    player.m_attrData->attrs.GetOrAdd(names.GetIdByName(strength)) = 7;
    player.EnhanceAttr(N(1.5));
    // 7 times 1.5 is 10.5, which comes out as 10 and not as 11.
    EXPECT_EQ(player.GetAttr(strength), 10u);
    player.EnhanceAttr(N(1));
    EXPECT_EQ(player.GetAttr(strength), player.m_dataAttrs.Get(strength));
}

TEST(Players, StaminaComesBackASecondAfterItWasSpent) {
    ScriptedMatch game;
    Stamina& stamina = *game.player(0).m_stamina;
    // Asking for slightly more than the maximum has to fail, even with full stamina.
    EXPECT_FALSE(stamina.ConsumeStamina(stamina.m_maxStamina + IM::Number::deviation));
    ASSERT_TRUE(stamina.ConsumeStamina(stamina.m_maxStamina * IM::Number::half));
    const IM::Number left = stamina.m_curStamina;
    int updates = 0;
    while (stamina.m_curStamina == left && updates < 100) {
        stamina.RecoverStamina(game.match.deltaTime);
        ++updates;
    }
    // With updates of 51 raw units, as for 50 ms, 20 updates make 1020 units and 21 make 1071, so
    // the second of 1024 units is over in the 21st. The stamina first rises in the one after it.
    EXPECT_EQ(updates, 22);
}

TEST(Players, ClipsFadeIntoEachOther) {
    ScriptedMatch game;
    AnimationManager& clips = *game.player(0).animMgr;
    const IM::Number step = game.match.deltaTime;
    AnimationManager::PlayInfo& from = clips.Play(Name("stand"), false);
    clips.Update(step);
    AnimationManager::PlayInfo& to = clips.CrossFade(Name("run_C"), false);
    // The weight of the old clip starts at the length of the fade and is measured in seconds, not
    // as a share of one. It falls by one step in each update, while the weight of the new clip
    // rises by a step until it reaches the same length.
    const IM::Number length = from.blendWeight;
    // If the fade were no longer than one step, the loop below would check nothing.
    ASSERT_GT(length, step);
    clips.Update(step);  // the update in which the clip was started
    EXPECT_EQ(to.time, N(0));
    for (int32_t k = 1; length - step * IM::Number::FromInt(k) > N(0); ++k) {
        clips.Update(step);
        EXPECT_EQ(from.blendWeight, length - step * IM::Number::FromInt(k));
        EXPECT_EQ(to.blendWeight, IM::Math::Min(length, step * IM::Number::FromInt(k)));
    }
}

}  // namespace hc
