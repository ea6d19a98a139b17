// An AI state that most lessons use: it chooses a skill, waits while the player carries it out, and then switches to
// the next AI state.
#pragma once

#include <functional>
#include <vector>

#include "matchcore/ai/AIState.h"

namespace hc {

class AI_PractiseSkill : public AIState {
public:
    // Chooses the skill that the player carries out next, and stores it in `player.m_toSkillInstance`. Stores nullptr
    // if no skill fits.
    using Choice = std::function<void(Player& player)>;
    // Returns a function that chooses the player's first basic skill for the command.
    static Choice Basic(Command command);
    // Returns a function that chooses a skill for the command that fits the player's situation.
    static Choice Fitting(Command command);
    // Chooses a shot, which then can't become a pump fake.
    static void ForcedShot(Player& player);
    // Chooses a pass to the player's team-mate, whom MateOf() finds.
    static void PassToMate(Player& player);

    // This AI state lasts while the player's own state is one of those in `lasting`. Then the AI state `next` follows.
    AI_PractiseSkill(AISystem& system, Type type, Choice choose, std::vector<State> lasting, Type next)
        : AIState(system, type), m_choose(std::move(choose)), m_lasting(std::move(lasting)), m_next(next) {}

    void OnEnter(AIState* lastState) override { m_choose(m_player); }
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

protected:
    virtual bool isLasting() const;

private:
    const Choice m_choose;
    const std::vector<State> m_lasting;
    const Type m_next;
};

// Returns the first team-mate of a player; `nullptr` if he is alone in his team.
Player* MateOf(const Player& player);

}  // namespace hc
