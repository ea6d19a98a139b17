// What the brains of all lessons do alike: choose a skill, see it carried out, and go back.
#pragma once

#include <functional>
#include <vector>

#include "matchcore/ai/AIState.h"

namespace hc {

class AI_PractiseSkill : public AIState {
public:
    // Leaves a skill with the player, or none.
    using Choice = std::function<void(Player& player)>;
    static Choice Basic(Command command);
    static Choice Fitting(Command command);
    static void ForcedShot(Player& player);
    // To the first other player on the list of that team, whichever the passer counts as his own.
    static void PassToMate(Player& player);

    // It lasts while the player is in one of these states.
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

// The first who stands on one list of members with him; none when he is alone.
Player* MateOf(const Player& player);

}  // namespace hc
