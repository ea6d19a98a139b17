/*
 * Checks how a command becomes a skill, and when that skill is carried out. One test asks the
 * skill system directly and compares the possible skills and the random numbers drawn. The other
 * sends the command through a script and follows the chosen skill over the next turns, until the
 * player changes his state or the skill is dropped.
 */
#include <gtest/gtest.h>

#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

std::vector<uint32_t> IdsOf(const SkillSystem::SkillList& skills) {
    std::vector<uint32_t> ids;
    for (const SkillInstance* skill : skills) ids.push_back(skill->skill->id);
    return ids;
}

}  // namespace

// Each possible skill draws a random number for its action. If several skills are possible, another random number
// decides between them.
TEST(SkillChoice, SkillDependsOnCommandDirectionAndPosition) {
    ScriptedMatch game;
    game.StartPlaying();
    Player& player = game.player(0);
    player.GrabBall(&game.ball(), false);
    // Standing is set again after the ball is taken, so that every case starts from the same state
    // with the ball in hand.
    player.m_StateMachine->SetState(PlayerStateType::eStand, true);
    struct Case {
        const char* what;
        double x, z;
        Command command;
        EDirection direction;
        std::vector<uint32_t> skills;
        uint64_t draws;
    };
    // Two possible skills cost three draws: one for each skill's action and one to decide between
    // them. A single skill costs one, and none costs nothing. From z = 4 to z = 7 the player comes
    // nearer to the basket, which changes the shot from 7004 to 7002.
    for (const Case& c : {
             Case{"shot from far out", 0, 4, Command::Shoot, EDirection::eForward, {7004}, 1},
             Case{"shot from the middle", 0, 7, Command::Shoot, EDirection::eForward, {7002}, 1},
             Case{"shot to the side", 0, 7, Command::Shoot, EDirection::eLeft, {7002, 3000}, 3},
             Case{"between the legs", 0, 4, Command::CrossOver, EDirection::eBack, {3706}, 1},
             Case{"crossover", 0, 4, Command::CrossOver, EDirection::eLeft, {7250, 7252}, 3},
             Case{"steal by the one who has the ball", 0, 4, Command::Steal, EDirection::eForward, {}, 0},
             Case{"no command", 0, 4, Command::None, EDirection::eForward, {}, 0},
         }) {
        SCOPED_TRACE(c.what);
        game.Place(player, c.x, c.z);
        // Only the difference counts, because the setup and earlier cases may have drawn numbers
        // too.
        const uint64_t before = game.draws();
        const SkillInstance* chosen = player.m_skillSystem->GetValidSkillInMatch(c.command, c.direction);
        EXPECT_EQ(game.draws() - before, c.draws);
        if (c.skills.empty()) {
            EXPECT_EQ(chosen, nullptr);
            continue;
        }
        EXPECT_EQ(IdsOf(player.m_skillSystem->matchedSkills), c.skills);
        ASSERT_NE(chosen, nullptr);
        // Which of the possible skills wins depends on the random number, so the test only asks
        // that it is one of them. The list above, in contrast, must match in content and order.
        EXPECT_NE(std::find(c.skills.begin(), c.skills.end(), chosen->skill->id), c.skills.end());
    }
}

TEST(SkillChoice, ASkillIsCarriedOutInTheNextTurnOrNever) {
    ScriptedMatch game;
    game.StartPlaying();
    Player& player = game.player(0);
    game.Place(player, 0, 4);
    player.GrabBall(&game.ball(), false);
    player.m_StateMachine->SetState(PlayerStateType::eStand, true);

    // The command lasts for one turn. In the second turn the script sends nothing, so the
    // crossover can only come from the skill remembered in the first.
    game.persons = {Script({{1, InputDirection::None, Command::CrossOver}})};
    game.Play();
    const SkillInstance* chosen = player.m_toSkillInstance;
    ASSERT_NE(chosen, nullptr);
    EXPECT_EQ(chosen->skill->command(), Command::CrossOver);
    EXPECT_TRUE(player.m_StateMachine->IsIn(PlayerStateType::eStand));
    game.Play();
    EXPECT_TRUE(player.m_StateMachine->IsIn(PlayerStateType::eCrossOver)) << game.log();
    EXPECT_EQ(player.m_toSkillInstance, nullptr);

    // If the player's state can't carry out the skill, the skill is dropped.
    player.m_StateMachine->SetState(PlayerStateType::eNone, true);
    // The skill is put in by hand, because no command is sent here. The next turn moves it to
    // `m_toSkillInstance`, and the turn after that drops it. The field takes a non-const pointer,
    // hence the cast.
    player.m_cachedSkillInstance = const_cast<SkillInstance*>(chosen);
    game.Play();
    EXPECT_EQ(player.m_toSkillInstance, chosen);
    game.Play();
    EXPECT_EQ(player.m_toSkillInstance, nullptr);
    EXPECT_TRUE(player.m_StateMachine->IsIn(PlayerStateType::eNone));
}

}  // namespace hc
