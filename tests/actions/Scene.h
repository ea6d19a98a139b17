// Plays one action from its wind-up to its end. A test places attackers and defenders, gives one of them a skill as if
// its button had been pressed, and compares the text from Tell():
//
//        2  0      ePrepareToShoot shootMiddle    0      turn, player, state and clip, random numbers so far
//       18  ball   eUseBall_Shoot                 3
//     0: mid_shoot 1                                     statistics of player 0
//
// Nobody else moves, so the action alone draws the random numbers. The home team attacks.
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "matchcore/engine/Team.h"
#include "matchcore/players/SkillSystem.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

// Roles from the game's tables.
inline constexpr uint32_t NEEDLE = 1001;   // a point guard without a talent, who passes on the run
inline constexpr uint32_t SPARROW = 1002;  // a point guard who steals, and runs faster with the ball
inline constexpr uint32_t COMET = 1006;    // dunks, puts back rebounds, and may knock down defenders near the rim
inline constexpr uint32_t ANVIL = 1009;    // a centre
inline constexpr uint32_t BEACON = 1010;   // a centre without a talent, who blocks

class Scene : public ScriptedMatch {
public:
    // Takes the roles' ids. Both teams must have the same number of players.
    Scene(std::vector<uint32_t> attackers, std::vector<uint32_t> defenders);

    Player& attacker(int number = 0) { return player(number); }
    Player& defender(int number = 0) { return player(match.m_homeTeam->GetMemberCount() + number); }
    void GiveBall(Player& player);
    // Makes the player run over the ball towards the basket and pick it up. When he can act again, the animation of the
    // pick-up still plays on his arms.
    void PickUpOnTheRun(Player& player);
    // Makes the player begin a layup or a dunk, and interrupts it. Nobody can pass out of his first one, so tests of
    // such passes call this function first.
    void TryOnce(Player& player, uint32_t skillId);
    // Drops the ball from a height of 4 m at this position, like a missed shot.
    void DropMiss(double x, double z);

    // A random number: almost 0 is lucky, almost 1 is unlucky.
    enum Luck { Lucky, Unlucky };
    // Seeds the generator so that it next draws these numbers.
    void SeedLuck(std::initializer_list<Luck> luck);

    // Makes the player use a skill from the next turn on, and hold its button for this many turns.
    void Act(Player& player, uint32_t skillId, int turns = 1, uint32_t actionId = 0);
    void Run(int turns);

    std::string Tell();

private:
    struct Button {
        Player* player;
        SkillInstance* skill;
        int turns;
    };

    SkillInstance* SkillOf(const Player& player, uint32_t skillId);

    std::string m_text;
    size_t m_read = 0;  // number of characters of the match's log that were copied to `m_text` or skipped
    std::string m_ball;
    std::vector<Button> m_buttons;
    std::vector<std::unique_ptr<SkillInstance>> m_lent;  // skills that a player used without having them
};

}  // namespace hc
