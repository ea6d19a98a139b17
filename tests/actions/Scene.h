// One action from its wind-up to its end. Attackers and defenders stand where the scene wants them; one of them is given
// a skill, as if somebody had pressed its button, and Tell() says what came of it:
//
//     turn  who    does what                draws
//        2  0      ePrepareToShoot shootMiddle    0
//       ..
//     0: mid_shoot 1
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

class Scene : public ScriptedMatch {
public:
    // By role: a match has as many on either side.
    Scene(std::vector<uint32_t> attackers, std::vector<uint32_t> defenders);

    Player& attacker(int number = 0) { return *match.m_homeTeam->GetMember(number); }
    Player& defender(int number = 0) { return *match.m_awayTeam->GetMember(number); }
    void GiveBall(Player& player);
    // A miss that comes down from 4 metres at this place.
    void DropMiss(double x, double z);

    // The next draws of a value come out lucky, which is almost 0, or not, which is almost 1.
    enum Luck { Lucky, Unlucky };
    void Draw(std::initializer_list<Luck> luck);

    // A skill that he carries out from the next turn on. He holds its button for so many turns.
    void Act(Player& player, uint32_t skillId, int turns = 1, uint32_t actionId = 0);
    void Run(int turns);

    std::string Tell();

private:
    struct Button {
        Player& player;
        SkillInstance* skill;
        int turns;
    };

    SkillInstance* SkillOf(const Player& player, uint32_t skillId);

    std::vector<Button> m_buttons;
    std::vector<std::unique_ptr<SkillInstance>> m_lent;  // skills that a player doesn't have himself
};

}  // namespace hc
