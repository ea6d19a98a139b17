#include "matchcore/ai/AISystem.h"

#include "base/Debug.h"
#include "matchcore/ai/BallStates.h"
#include "matchcore/ai/DefenseStates.h"
#include "matchcore/ai/OffenseStates.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Number;

namespace {

constexpr Number RANDOM_INPUT_INTERVAL = Number::two;

// Returns the profile with that id. A wrong id must not stop a match. So for an unknown id, returns row 0 of the table.
// If that is missing, too, returns a profile that decides every 0.2 seconds and makes no errors.
const AIConfig::AI& FindProfile(const AIConfig& table, uint32_t aiID) {
    static const AIConfig::AI kUsualPace = [] {
        AIConfig::AI profile;
        profile.delay = Number::Parts(0, 200);
        return profile;
    }();
    if (const AIConfig::AI* profile = table.GetConfig(aiID)) return *profile;
    const AIConfig::AI* common = table.configs.Find(0);
    return common ? *common : kUsualPace;
}

AIStateType KindOf(const AIState* state) {
    return state ? state->m_eType : AIStateType{};
}

}  // namespace

AISystem::AISystem(GameMatch& match, Player& player, AIStateType initialState, uint32_t aiID)
    : m_curMatch(match)
    , m_player(player)
    , AI(FindProfile(match.tables->ai, aiID))
    , m_rim(match.mCurScene->mBasket->m_rim.center)
    , m_initialState(initialState)
    , m_randInput(RANDOM_INPUT_INTERVAL, [this] { _RandomInput(); }) {}

AISystem::~AISystem() = default;

void AISystem::Init() {
    m_statesCandidates.reserve(16);
    _BuildAIState();
    _SetAIState(m_initialState);
    if (m_player.m_moveHelper) {
        m_arrival = m_player.m_moveHelper->onMoveToTarget.Add([this] { ArriveAtMoveTarget(); });
    }
}

void AISystem::_BuildAIState() {
    _AddState(std::make_unique<AI_Init>(*this));
    _AddState(std::make_unique<AI_Idle>(*this));
    _AddState(std::make_unique<AI_CheckBall>(*this));
    _AddState(std::make_unique<AI_TraceBall>(*this));
    _AddState(std::make_unique<AI_Shoot>(*this));
    _AddState(std::make_unique<AI_FakeShoot>(*this));
    _AddState(std::make_unique<AI_CrossOver>(*this));
    _AddState(std::make_unique<AI_Pass>(*this));
    _AddState(std::make_unique<AI_Dunk>(*this));
    _AddState(std::make_unique<AI_Layup>(*this));
    _AddState(std::make_unique<AI_Positioning>(*this));
    _AddState(std::make_unique<AI_CutIn>(*this));
    _AddState(std::make_unique<AI_PickAndRoll>(*this));
    _AddState(std::make_unique<AI_Defense>(*this));
    _AddState(std::make_unique<AI_DefenseBack>(*this));
    _AddState(std::make_unique<AI_Steal>(*this));
    _AddState(std::make_unique<AI_Block>(*this));
    _AddState(std::make_unique<AI_Rebound>(*this));
    _AddState(std::make_unique<AI_Boxout>(*this));
    _AddState(std::make_unique<AI_BodyThrowCatch>(*this));
}

void AISystem::_AddState(std::unique_ptr<AIState> state) {
    auto& slot = m_arStateList[static_cast<size_t>(state->m_eType)];
    slot = std::move(state);
}

void AISystem::set_m_enable(bool enable) {
    if (enable == m_isEnabled) return;
    m_isEnabled = enable;
    if (enable) return;
    m_player.m_moveHelper->StopMove(core::MoveType::eMT_Stand);
    m_statesCandidates.clear();
    m_totalOdds = Number::zero;
    Reset();
}

void AISystem::Reset() {
    standstill.Restart();
    _SetAIState(m_initialState, true);
}

// Updates the current state, and then chooses among the proposals. The player acts on the choice in his own update,
// which comes later.
void AISystem::Update(Number fDeltaTime) {
    if (!m_isEnabled) return;
    m_randInput.Update(fDeltaTime);
    standstill.Update(m_player, fDeltaTime);
    if (m_currentState) m_currentState->Update(fDeltaTime);
    _Think();
}

bool AISystem::IsFinalTime() const {
    constexpr Number kLastShotTime = Number::FromInt(3);
    return m_curMatch.IsFinalTime(kLastShotTime - AI.devTime);
}

void AISystem::ArriveAtMoveTarget() {
    if (m_currentState) m_currentState->ArriveAtMoveTarget();
}

// Sets a random stick direction for a computer player. If this direction points to the wrong side, an opponent's
// crossover beats him.
void AISystem::_RandomInput() {
    m_player.m_curInputDir = m_player.operMode() == PlayerOperMode::AI ? m_curMatch.m_random->Range(-1, 16) : -1;
}

// --------------------------------------------------------------------------------------------- choosing the next state

AIState* AISystem::GetState(AIStateType type) const {
    const auto slot = static_cast<size_t>(type);
    if (slot >= m_arStateList.size()) return nullptr;
    AIState* state = m_arStateList[slot].get();
    if (!state) Debug::LogErrorFormat("Unsupported state: {0}", type);
    return state;
}

void AISystem::SetTransaction(AIStateType type, Number odds, bool bForce) {
    SetTransaction(GetState(type), odds, bForce);
}

void AISystem::SetTransaction(AIState* state, Number odds, bool bForce) {
    if (!state) return;
    for (const AIStateTransaction& candidate : m_statesCandidates) {
        if (candidate.m_to == state) return;
    }
    m_curMatch.tracer->Log(TraceType::AIStateCandidate, m_player.index, KindOf(m_currentState), state->m_eType, odds);
    m_statesCandidates.push_back({state, odds, bForce});
    m_totalOdds += odds;
}

void AISystem::_Think() {
    if (m_statesCandidates.empty()) return;
    if (Number::Approximately(m_totalOdds, Number::zero)) {
        m_statesCandidates.clear();
        return;
    }
    // Draws a random number even if there is only one proposal. Without this draw, all later random numbers of the
    // match would be different.
    const Number value = m_curMatch.m_random->value();
    const AIStateTransaction winner = _Choose(value);
    m_statesCandidates.clear();
    m_totalOdds = Number::zero;
    _SetAIState(winner.m_to->m_eType, winner.m_bForce);
}

const AISystem::AIStateTransaction& AISystem::_Choose(Number value) const {
    for (const AIStateTransaction& candidate : m_statesCandidates) {
        if (candidate.m_to->m_eType == AIStateType::ePass && candidate.m_odds >= CERTAIN_PASS_ODDS) return candidate;
    }
    Number sum;
    for (const AIStateTransaction& candidate : m_statesCandidates) {
        sum += candidate.m_odds / m_totalOdds;
        if (value < sum) return candidate;
    }
    // Because of rounding, the shares can add up to slightly less than one. If `value` lies above their sum, the last
    // proposal wins.
    return m_statesCandidates.back();
}

void AISystem::_SetAIState(AIStateType type, bool bForceChange) {
    AIState* const newState = m_arStateList[static_cast<size_t>(type)].get();
    if (!newState) {
        Debug::LogErrorFormat("Can not find state: {0}", type);
        return;
    }
    if (newState == m_currentState && !bForceChange) return;
    AIState* const lastState = m_currentState;
    if (lastState) lastState->OnExit();
    m_curMatch.tracer->Log(TraceType::AIStateTrans, m_player.index, KindOf(lastState), type);
    m_currentState = newState;
    newState->OnEnter(lastState);
}

}  // namespace hc
