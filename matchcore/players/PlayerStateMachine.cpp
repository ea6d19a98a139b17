/*
 * Moves a player from one state to another and updates the states he is in. SetState and
 * SetParallalState look up the last state in the new state's layer, leave what has to end, and
 * then call Enter, which fills the slot of that layer, runs OnEnter() and tells the listeners. The
 * slots hold plain pointers to objects that the machine owns, so a state that was left can still
 * be passed on as the last state. Update and the queries about the current state read the same
 * slots.
 */
#include "matchcore/players/PlayerStateMachine.h"

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStates.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

namespace {

ParallalLayer LayerOf(PlayerStateType state) {
    return state == PlayerStateType::eStand || state == PlayerStateType::eRun ? ParallalLayer::eMovement
                                                                              : ParallalLayer::eAction;
}

int32_t TypeOf(const PlayerState* state) {
    return state ? static_cast<int32_t>(state->m_eState) : 0;
}

}  // namespace

// Each state goes into the slot numbered by its type, so GetState() is a plain array access. A
// type without a state keeps a null slot.
PlayerStateMachine::PlayerStateMachine(Player& owner) : m_owner(owner) {
    for (auto& state : MakePlayerStates(*this, *owner.match)) {
        auto& slot = m_arStateList[static_cast<size_t>(state->m_eState)];
        slot = std::move(state);
    }
}

PlayerStateMachine::~PlayerStateMachine() = default;

PlayerState* PlayerStateMachine::GetState(PlayerStateType state) const {
    // A negative number would turn into a huge size_t, so the one comparison below covers both
    // ends of the array.
    const auto number = static_cast<size_t>(state);
    return number < m_arStateList.size() ? m_arStateList[number].get() : nullptr;
}

PlayerState* PlayerStateMachine::m_curState() const {
    PlayerState* acting = GetCurState(ParallalLayer::eAction);
    return acting ? acting : GetCurState(ParallalLayer::eMovement);
}

PlayerStateType PlayerStateMachine::curStateType() const {
    return PlayerStateType{TypeOf(m_curState())};
}
bool PlayerStateMachine::IsIn(PlayerStateType state) const {
    return curStateType() == state;
}

bool PlayerStateMachine::IsRunning() const {
    // This reads the movement layer directly, so it stays true during a pass on the run, when
    // IsIn(eRun) is false.
    return TypeOf(GetCurState(ParallalLayer::eMovement)) == static_cast<int32_t>(PlayerStateType::eRun);
}

bool PlayerStateMachine::IsInParallelState() const {
    return GetCurState(ParallalLayer::eMovement) && GetCurState(ParallalLayer::eAction);
}

bool PlayerStateMachine::SetState(PlayerState* newState, bool bForceChange) {
    if (!newState) return false;
    PlayerState* lastState = GetCurState(LayerOf(newState->m_eState));
    // Nothing is left in this case, not even the other layer: a request for eRun during a pass on
    // the run returns true and the pass goes on.
    if (newState == lastState && !bForceChange) return true;
    // While the passer still has the ball, no other action may interrupt his pass. Standing and running may: they are
    // in the other layer, so for them `lastState` is never the pass. This makes the check for eStand redundant.
    if (lastState && lastState->m_eState == PlayerStateType::ePass && m_owner.m_bWithBall() &&
        newState->m_eState != PlayerStateType::eStand) {
        return false;
    }
    for (PlayerState*& state : m_parallelStates) {
        if (!state) continue;
        // The slot is cleared only after Leave(), so listeners and OnExit() still find the state
        // in its layer.
        Leave(*state);
        state = nullptr;
    }
    Enter(lastState, *newState, TraceType::PlayerStateTrans);
    return true;
}

bool PlayerStateMachine::SetParallalState(PlayerState* newState, bool bForceChange) {
    if (!newState) return false;
    PlayerState* lastState = GetCurState(LayerOf(newState->m_eState));
    if (lastState) {
        // Types are compared here, not objects as in SetState. A replacement from ReplaceState()
        // therefore counts as the same state, and is entered only with bForceChange.
        if (lastState->m_eState == newState->m_eState && !bForceChange) return true;
        Leave(*lastState);
    }
    Enter(lastState, *newState, TraceType::PlayerStateTransP);
    return true;
}

void PlayerStateMachine::Leave(PlayerState& state) {
    Notify(&IListener::OnExitState, &state);
    state.OnExit();
}

// The new state's OnEnter() may itself start a transition. That transition completes before this one continues.
void PlayerStateMachine::Enter(PlayerState* lastState, PlayerState& newState, TraceType trace) {
    // The slot is filled first, so that m_curState() is up to date for listeners and for a
    // transition started within OnEnter().
    m_parallelStates[static_cast<size_t>(LayerOf(newState.m_eState))] = &newState;
    Notify(&IListener::PreEnterState, lastState, &newState);
    newState.OnEnter(lastState);
    // Speed and rotation are logged after OnEnter(), so they include what it has set. After a
    // nested transition, newState may no longer be current here, and the listeners have already
    // heard of the inner change.
    m_owner.match->tracer->Log(trace, m_owner.index, TypeOf(lastState), newState.m_eState, newState.m_rotateTo,
                               newState.m_rotateType, newState.m_turningSpeed, newState.m_speed, m_owner.position(),
                               m_owner.rotation());
    if (onStateChanged) onStateChanged(lastState, &newState);
    Notify(&IListener::OnEnterState, lastState, &newState);
}

void PlayerStateMachine::ReplaceState(std::unique_ptr<PlayerState> state) {
    auto& slot = m_arStateList[static_cast<size_t>(state->m_eState)];
    // After the swap, `state` holds the old object. Keeping it leaves pointers in m_parallelStates
    // valid until that state is left.
    slot.swap(state);
    m_replacedStates.push_back(std::move(state));
}

// If the moving state starts an action, the new acting state is updated in the same update.
void PlayerStateMachine::Update(IM::Number fDeltaTime) {
    for (size_t i = 0; i < m_parallelStates.size(); ++i) {
        if (m_parallelStates[i]) m_parallelStates[i]->Update(fDeltaTime);
    }
}

bool PlayerStateMachine::IsMatchRunPassCondition(const SkillInstance* skill) const {
    constexpr uint32_t kRunPass = 3304;
    if (!skill || !IsRunning()) return false;
    // The given skill can only rule the run pass out, by its id. What allows it is that the
    // player's pass skills include kRunPass, whichever skill he uses now.
    const uint32_t id = skill->skill->id;
    if (id == 7301 || id == 7302 || id == 7318) return false;
    for (const SkillInstance* pass : m_owner.m_skillSystem->GetSkillList(Command::Pass)) {
        if (pass->skill->id == kRunPass) return true;
    }
    return false;
}

void PlayerStateMachine::InitAnimMovementSpeed() {
    using Type = PlayerMovement::Type;
    // The table is built once and shared by all players, while the speeds are set in each player's
    // own animMgr.
    static const std::vector<std::pair<Type, std::vector<Name>>> kClips = {
        {Type::eDefense, {Name("defenseForward"), Name("defenseBackward"), Name("defenseLeft"), Name("defenseRight")}},
        {Type::eRunWithoutBall, {Name("backward"), Name("run_C"), Name("run_PG")}},
        {Type::eRunWithBall,
         {Name("runWithBallL_C"), Name("runWithBallR_C"), Name("runWithBallL_PG"), Name("runWithBallR_PG"),
          Name("runSwitchHandRL"), Name("runSwitchHandLR")}},
        {Type::eRushWithoutBall, {Name("rush")}},
        {Type::eRushWithBall, {Name("rushWithBallL"), Name("rushWithBallR")}},
    };
    for (const auto& [type, clips] : kClips) {
        const IM::Number speed = m_owner.mMovements[static_cast<size_t>(type)].mAttr.m_playSpeed;
        for (const Name clip : clips) m_owner.animMgr->SetSpeed(clip, speed);
    }
}

}  // namespace hc
