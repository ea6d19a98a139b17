// The AI of a computer player: a state machine whose next state is a weighted random choice. The current state acts
// through the player's pending skill and his steering. States and match events propose what to do next, each with a
// weight ("odds"); once per update one random number picks among the proposals.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "base/Event.h"
#include "matchcore/ai/Standstill.h"
#include "matchcore/config/AIConfig.h"
#include "matchcore/engine/MatchTasks.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/AIStateType.h"

namespace hc {

class AIState;
class GameMatch;
class Player;
struct RoadPathSector;

class AISystem {
public:
    // The usual odds of a proposal.
    static constexpr IM::Number ODDS = IM::Number::FromInt(100);
    // A pass with these odds is played whatever else was proposed.
    static constexpr IM::Number CERTAIN_PASS_ODDS = IM::Number::FromInt(99999);

    AISystem(GameMatch& match, Player& player, AIStateType initialState, uint32_t aiID);
    virtual ~AISystem();
    // Builds the states and enters the first one: virtual work, so it is no constructor. Whoever makes a brain calls
    // it.
    void Init();

    virtual void Update(IM::Number fDeltaTime);
    // Another player stands in the same sector of the court.
    virtual void OnSectorCollided(RoadPathSector& colSector) {}
    virtual void ArriveAtMoveTarget();

    bool m_enable() const { return m_isEnabled; }
    // Off also stops the player, forgets all proposals and goes back to the first state.
    virtual void set_m_enable(bool enable);
    // Back to the first state. Proposals stay.
    void Reset();

    // None, with an error in the log, for a state that this brain doesn't have.
    AIState* GetState(AIStateType type) const;
    template <class State>
    State* GetState(AIStateType type) const {
        return dynamic_cast<State*>(GetState(type));
    }
    AIState* m_curState() const { return m_currentState; }
    // Only time for a last shot is left, as far as he notices.
    bool IsFinalTime() const;

    // Proposes a state. The first proposal of a state counts; a forced one is entered again even when it is current.
    void SetTransaction(AIStateType type, IM::Number odds = ODDS, bool bForce = false);
    void SetTransaction(AIState* state, IM::Number odds = ODDS, bool bForce = false);

    GameMatch& m_curMatch;
    Player& m_player;
    const AIConfig::AI& AI;
    const IM::Vector3 m_rim;
    Standstill standstill;  // of his player

protected:
    // The states of the normal game.
    virtual void _BuildAIState();
    // A second state of a kind replaces the first.
    void _AddState(std::unique_ptr<AIState> state);
    // Switches at once, without a draw.
    void _SetAIState(AIStateType type, bool bForceChange = false);

private:
    struct AIStateTransaction {
        AIState* m_to;
        IM::Number m_odds;
        bool m_bForce;
    };

    void _Think();
    const AIStateTransaction& _Choose(IM::Number value) const;
    void _RandomInput();

    bool m_isEnabled = true;
    const AIStateType m_initialState;
    std::array<std::unique_ptr<AIState>, static_cast<size_t>(AIStateType::eMax)> m_arStateList;
    AIState* m_currentState = nullptr;
    std::vector<AIStateTransaction> m_statesCandidates;  // in the order in which they were proposed
    IM::Number m_totalOdds;
    MatchTimer m_randInput;
    Subscription m_arrival;
};

}  // namespace hc
