/*
 * Builds one object per match phase and moves the match from one to another. SetState leaves the
 * current state, records the change in the log and the trace, enters the new state, and tells the
 * listeners about both ends. GameUpdate hands the time step to whichever state is current.
 * CreateStates must run before the first SetState, because a state without an object can't be
 * entered.
 */
#include "matchcore/engine/MatchStateMachine.h"

#include "base/Debug.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/states/MatchStates.h"
#include "matchcore/players/Player.h"

namespace hc {

void MatchStateMachine::CreateStates() {
    const auto add = [this](std::unique_ptr<MatchState> state) {
        // The state's own m_eState picks the slot, so the order of the calls below doesn't matter.
        // A second state with the same type would replace the first.
        auto& slot = m_arStateList[static_cast<size_t>(state->m_eState)];
        slot = std::move(state);
    };
    add(std::make_unique<MatchStateOpening>(*this));
    add(std::make_unique<MatchStateTipOff>(*this));
    add(std::make_unique<MatchStateBegin>(*this));
    add(std::make_unique<MatchStatePlaying>(*this));
    add(std::make_unique<MatchStateGoal>(*this));
    add(std::make_unique<MatchStateGoalSpecial>(*this));
    add(std::make_unique<MatchStateOver>(*this));
    add(std::make_unique<MatchStateOverTime>(*this));
    add(std::make_unique<MatchStateFoul>(*this));
    add(std::make_unique<MatchStateShowRule>(*this));
    add(std::make_unique<MatchStateFreeThrowStart>(*this));
    add(std::make_unique<MatchStatePlayerCloseUp>(*this));
}

MatchState* MatchStateMachine::GetState(MatchStateType state) const {
    const auto number = static_cast<size_t>(state);
    // A number past the end, such as eMax, gives nullptr, and so does a slot that was never
    // filled.
    return number < m_arStateList.size() ? m_arStateList[number].get() : nullptr;
}

bool MatchStateMachine::SetState(MatchStateType eNewState, bool bForceChange) {
    // With bForceChange, the current state is left and entered again, and OnEnter then receives
    // the state itself as the previous one.
    if (m_curState && m_curState->m_eState == eNewState && !bForceChange) return true;
    MatchStateType from = MatchStateType::eNone;
    if (m_curState) {
        from = m_curState->m_eState;
        m_curState->OnExit();
        m_listeners.Notify(&IListener::OnExitState, m_curState);
    }
    Debug::LogFormat("{2} MatchState from state: {0} to state: {1}", from, eNewState, m_owner.curGameUpdateID);
    m_owner.tracer->Log(TraceType::MatchStateTrans, from, eNewState, IM::PrecNumber(m_owner.m_gameTime->remainingTime));

    MatchState* lastState = m_curState;
    m_curState = GetState(eNewState);
    // The old state has been left by now. After this failure no state is current, and GameUpdate
    // does nothing until another SetState succeeds.
    if (!m_curState) {
        Debug::LogErrorFormat("Can not find state: {0}", eNewState);
        return false;
    }
    // m_curState must be set before this call, because a transition started inside OnEnter calls
    // OnExit on whatever m_curState points to.
    m_curState->OnEnter(lastState);
    // OnEnter may have started another transition, so from here on m_curState may be a later state than eNewState.
    if (m_owner.tracer->enabled) {
        for (const Player* player : *m_owner.playerMgr) {
            m_owner.tracer->Log(TraceType::PlayerPosRotOnMatchStateTrans, player->index, m_curState->m_eState,
                                player->position(), player->rotation());
        }
    }
    // If A changes to B and B's OnEnter changes to C, the listeners first get (B, C) and then (A,
    // C).
    m_listeners.Notify(&IListener::OnEnterState, lastState, m_curState);
    return true;
}

void MatchStateMachine::GameUpdate(IM::Number fDeltaTime) {
    if (m_curState) m_curState->GameUpdate(fDeltaTime);
}

}  // namespace hc
