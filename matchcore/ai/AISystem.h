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
    // The usual weight of a proposal.
    static constexpr IM::Number DEFAULT_ODDS = IM::Number::FromInt(100);
    // A pass with at least this weight is always chosen, whatever else was proposed.
    static constexpr IM::Number CERTAIN_PASS_ODDS = IM::Number::FromInt(99999);

    AISystem(GameMatch& match, Player& player, AIStateType initialState, uint32_t aiID);
    virtual ~AISystem();
    // Creates the states and enters the first one. Call it after construction, because it calls virtual functions.
    void Init();

    virtual void Update(IM::Number fDeltaTime);
    // Called in every update of play, once for each sector that both this player and another one hold
    // (RoadPathManager.h).
    virtual void OnSectorCollided(RoadPathSector& colSector) {}
    virtual void ArriveAtMoveTarget();

    bool m_enable() const { return m_isEnabled; }
    // Switching off also stops the player, drops all proposals, and returns to the initial state.
    virtual void set_m_enable(bool enable);
    // Returns to the initial state. Keeps the proposals.
    void Reset();

    // Returns nullptr, with an error in the log, if this AI doesn't have the state.
    AIState* GetState(AIStateType type) const;
    template <class State>
    State* GetState(AIStateType type) const {
        return dynamic_cast<State*>(GetState(type));
    }
    AIState* m_curState() const { return m_currentState; }
    // Whether there is only time for a last shot. How late the player notices this depends on his AI profile.
    bool IsFinalTime() const;

    // Proposes a state. Only the first proposal of a state counts. With `bForce` it is entered again if it is current.
    void SetTransaction(AIStateType type, IM::Number odds = DEFAULT_ODDS, bool bForce = false);
    void SetTransaction(AIState* state, IM::Number odds = DEFAULT_ODDS, bool bForce = false);

    GameMatch& m_curMatch;
    Player& m_player;
    const AIConfig::AI& AI;
    const IM::Vector3 m_rim;
    Standstill standstill;  // measures for how long the player makes no progress

protected:
    // Creates the states: here those of the normal game.
    virtual void _BuildAIState();
    // Adds a state, in place of an earlier one of the same type.
    void _AddState(std::unique_ptr<AIState> state);
    // Enters a state immediately, without a random choice.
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
    std::vector<AIStateTransaction> m_statesCandidates;  // proposals, in the order in which they came
    IM::Number m_totalOdds;
    MatchTimer m_randInput;
    Subscription m_arrival;
};

}  // namespace hc
