// One action from its wind-up to its end. Attackers and defenders stand where the scene wants them; one of them is given
// a skill, as if somebody had pressed its button, and Tell() says what came of it:
//
//        2  0      ePrepareToShoot shootMiddle    0      turn, who, what he does, draws until then
//       18  ball   eUseBall_Shoot                 3
//     0: mid_shoot 1                                      his statistics
//
// Nobody else moves, so every draw belongs to the action. Home attacks.
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "matchcore/engine/Team.h"
#include "matchcore/players/SkillSystem.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

// Roles of the game's tables.
inline constexpr uint32_t NEEDLE = 1001;   // a point guard without a talent, who passes on the run
inline constexpr uint32_t SPARROW = 1002;  // another one: steals, and runs faster with the ball
inline constexpr uint32_t COMET = 1006;    // dunks and puts back, and knocks down who is in his way to the rim
inline constexpr uint32_t ANVIL = 1009;    // a centre
inline constexpr uint32_t BEACON = 1010;   // a centre without a talent, who blocks

class Scene : public ScriptedMatch {
public:
    // By role: a match has as many on either side.
    Scene(std::vector<uint32_t> attackers, std::vector<uint32_t> defenders);

    Player& attacker(int number = 0) { return player(number); }
    Player& defender(int number = 0) { return player(match.m_homeTeam->GetMemberCount() + number); }
    void GiveBall(Player& player);
    // He runs over it towards the basket, and picks it up. That clip still plays over his arms when he can act again.
    void PickUpOnTheRun(Player& player);
    // He begins a layup or a dunk and breaks it off. Out of his first one nobody can pass.
    void TryOnce(Player& player, uint32_t skillId);
    // A miss that comes down from 4 metres at this place.
    void DropMiss(double x, double z);

    // The next draws come out lucky, which is almost 0, or not, which is almost 1.
    enum Luck { Lucky, Unlucky };
    void Draw(std::initializer_list<Luck> luck);

    // A skill that he carries out from the next turn on. He holds its button for so many turns.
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
    size_t m_read = 0;  // of the match's log
    std::string m_ball;
    std::vector<Button> m_buttons;
    std::vector<std::unique_ptr<SkillInstance>> m_lent;  // skills that a player doesn't have himself
};

}  // namespace hc
