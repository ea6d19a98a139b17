// An AI state that all lessons use: it chooses a skill, waits while the player carries it out, and leads to the next
// state.
#pragma once

#include <functional>
#include <vector>

#include "matchcore/ai/AIState.h"

namespace hc {

class AI_PractiseSkill : public AIState {
public:
    // A function that sets the skill that the player carries out next, or nullptr.
    using Choice = std::function<void(Player& player)>;
    static Choice Basic(Command command);
    static Choice Fitting(Command command);
    static void ForcedShot(Player& player);
    // Passes to MateOf(player).
    static void PassToMate(Player& player);

    // The state lasts while the player is in one of the states in `lasting`. Then `next` follows.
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

// Returns the first other member of the team that lists the player; `nullptr` if he is alone.
Player* MateOf(const Player& player);

}  // namespace hc
