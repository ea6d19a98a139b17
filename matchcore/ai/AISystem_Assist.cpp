/*
 * Turns a command into steering by way of the initial state. A new command stores the wanted state
 * in `nextState` and switches the AI on; the initial state proposes it in the next update, and the
 * chosen state then steers the player from the update after that. The defense and ball-chasing
 * states compare the current command with their own in each update, and call Disable() if it has
 * changed. So Defense must be set again before each update, because Update() clears it at the end.
 */
#include "matchcore/ai/AISystem_Assist.h"

#include "base/Debug.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/StealHelper.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/ai/AutoDefenseTakeOver.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;

// ----------------------------------------------------------------------------------------------------- AISystem_Assist

AISystem_Assist::AISystem_Assist(GameMatch& match, Player& player)
    : AISystem(match, player, AIStateType::eAssistInit, 0) {}

// Keeps a plain pointer to the initial state before the list takes ownership. Enable() writes
// through it, so no Defense or TraceBall command may come before Init().
void AISystem_Assist::_BuildAIState() {
    auto init = std::make_unique<AI_Assist_Init>(*this);
    stateInit = init.get();
    _AddState(std::move(init));
    _AddState(std::make_unique<AI_Assist_Steal>(*this));
    _AddState(std::make_unique<AI_Assist_Defense>(*this));
    _AddState(std::make_unique<AI_Assist_TraceBall>(*this));
}

// Other commands start nothing here. They only replace the current one, which makes a running
// defense or chase end itself in its next update.
void AISystem_Assist::set_curCommand(Command command) {
    if (command == _curCommand) return;
    _curCommand = command;
    if (command == Command::Defense) Enable(AIStateType::eAssistDefense);
    if (command == Command::TraceBall) Enable(AIStateType::eAssistTraceBall);
}

void AISystem_Assist::Enable(AIStateType state) {
    const AIStateType current = m_curState()->m_eType;
    // A steal under way isn't interrupted by a new command.
    if (current == AIStateType::eAssistSteal) return;
    // Only the initial state proposes `nextState`, so a change of command has to pass through it.
    // From Defense to TraceBall, for example, the initial state is entered here, and the next
    // update chooses TraceBall.
    if (current != AIStateType::eAssistInit && current != state) _SetAIState(AIStateType::eAssistInit, true);
    stateInit->nextState = state;
    set_m_enable(true);
}

void AISystem_Assist::Disable() {
    // Needed although switching off resets the state, too: set_m_enable() returns early if the AI
    // is already off.
    _SetAIState(AIStateType::eAssistInit, true);
    _curCommand = Command::None;
    _toSkillInstance = nullptr;
    set_m_enable(false);
}

void AISystem_Assist::Update(Number fDeltaTime) {
    // Must come first, because the states read the command that is cleared below.
    AISystem::Update(fDeltaTime);
    // Only TraceBall lasts until another command comes. Defense lasts for one update: InputDispatcher sets it again in
    // every update in which the player should defend.
    if (_curCommand != Command::TraceBall) _curCommand = Command::None;
}

// -------------------------------------------------------------------------------------------------------------- states

void AI_AssistState::SteerAlong(const Vector3& way, core::MoveType moveTypeThere) {
    constexpr Number kNearEnough = Number::Parts(0, 100);
    // A vector of almost no length gives no useful heading. The margin of 0.1 also keeps him from
    // running to and fro across the target.
    if (way.magnitude() < kNearEnough) {
        m_player.m_moveHelper->StopMove(moveTypeThere);
        return;
    }
    const Number heading = Vector3::FromToAngle(Vector3::forward, way.normalized());
    // The remainder keeps the index inside the table of directions: with 16 of them, an index of
    // 16 becomes 0.
    m_player.set_m_dir(MatchUtils::AngleToDir(heading) % static_cast<int>(Player::moveDirections.size()));
    m_player.m_moveType = core::MoveType::eMT_Run;
}

void AI_Assist_Init::OnEnter(AIState* lastState) {
    // -1 means no direction, so the heading set by the previous state doesn't carry on.
    m_player.set_m_dir(-1);
}

void AI_Assist_Init::Update(Number fDeltaTime) {
    // Without a waiting command this proposes the initial state itself. That changes nothing,
    // since a current state is entered again only by force.
    m_system.SetTransaction(nextState);
    nextState = Type::eAssistInit;
}

Number AI_Assist_Defense::GuardDistance(Number attackerToBasket) {
    // Divides by 3.5, with a minimum of 0.5. An attacker 7 metres from the basket is guarded at 2
    // metres; at 1 metre the quotient is about 0.29, so the minimum applies.
    return Math::Max(attackerToBasket / Number::Parts(3, 500), Number::half);
}

void AI_Assist_Defense::Update(Number fDeltaTime) {
    if (m_assist.curCommand() != Command::Defense) m_assist.Disable();
    const Player* attacker = m_player.m_defenseTarget;
    if (!attacker) return;
    const Number toBasket = MatchUtils::HorizonalDistance(attacker->position(), m_basket.m_vShootTarget());
    // Lies on the attacker's way to the basket, and is computed anew in each update, so the
    // defender follows him.
    const Vector3 guardPoint = attacker->position() + attacker->dirToBasket * GuardDistance(toBasket);
    SteerAlong(guardPoint - m_player.position(), core::MoveType::eMT_Defense);
    if (attacker->m_AOD->m_zone() == AOD::Zone::eInvalid) {
        m_player.m_toSkillInstance = nullptr;
    } else {
        Disturb(*attacker);
    }
}

// Disturbs a shooter, but only while AutoDefenseTakeOver defends for the person.
void AI_Assist_Defense::Disturb(const Player& attacker) {
    const InputDispatcher* input = m_player.m_inputDispatcher.get();
    if (!input || !input->autoDefTakeOver().InTakeOver() || !AIUtils::IsAttacking(attacker)) return;
    // Leaves a disturb or a skill in progress alone. The cast recognizes every state derived from
    // PlayerState_Skill, so new skills need no change here.
    const bool isBusy = PlayerIsIn(State::eDisturb) ||
                        dynamic_cast<const PlayerState_Skill*>(m_player.m_StateMachine->m_curState()) != nullptr;
    if (!isBusy && attacker.m_blockable->blockable()) m_player.m_StateMachine->SetState(State::eDisturb);
}

void AI_Assist_TraceBall::Update(Number fDeltaTime) {
    if (m_assist.curCommand() != Command::TraceBall) m_assist.Disable();
    const UBasketball* ball = m_ball();
    if (!ball) return;
    // Leaves out the height, so that he runs to the spot below a ball in the air and stops there.
    SteerAlong(MatchUtils::Horizontal(ball->position() - m_player.position()), core::MoveType::eMT_Stand);
}

// ----------------------------------------------------------------------------------------------------- AI_Assist_Steal

bool AI_Assist_Steal::InAutoPosition(const Player& player, const UBasketball* ball) {
    constexpr Number AUTO_DISTANCE = Number::FromInt(3);
    if (!ball || !ball->m_owner()) return false;
    // Measured to the ball, not to its holder. Exactly 3 metres still counts.
    const Number distance = MatchUtils::HorizonalDistance(player.position(), ball->position());
    if (distance <= AUTO_DISTANCE) return true;
    Debug::LogFormat("Steal distance: {0} greater than {1}", distance, AUTO_DISTANCE);
    return false;
}

void AI_Assist_Steal::Steal(SkillInstance* skill) {
    // Set before the state changes, so that the skill is already pending when the steal state is
    // entered.
    m_player.m_toSkillInstance = skill;
    m_player.m_StateMachine->SetState(State::eSteal);
}

// If somebody holds the ball at most 3 metres away, sends the player to where he can steal it. Otherwise he doesn't
// move there first, but tries to steal the ball from where he stands.
void AI_Assist_Steal::OnEnter(AIState* lastState) {
    const UBasketball* ball = m_ball();
    if (!InAutoPosition(m_player, ball)) {
        // Must come before Disable(), which clears the skill.
        Steal(m_assist.toSkillInstance());
        m_assist.Disable();
        return;
    }
    cachedSkill = m_assist.toSkillInstance();
    // False means that no walk begins, so there is no arrival to wait for. He then steals from
    // where he stands.
    if (!PlayerTryMoveToTarget(StealHelper::GetStealPosition(m_player, *ball->m_owner(), cachedSkill))) arrived = true;
}

void AI_Assist_Steal::Update(Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    const UBasketball* ball = m_ball();
    // Gives up once nobody holds the ball or the player's own team is on offense.
    if (!ball || !ball->m_owner() || m_player.m_team->m_role == MatchRole::eOffense) {
        m_assist.Disable();
        return;
    }
    // Keeps any other pending skill from starting while he is on his way.
    m_player.m_toSkillInstance = nullptr;
    // He must have come to a stand. Arrival is enough even if the position test fails, for
    // instance because the holder has moved on since the place was computed.
    if (PlayerIsIn(State::eStand) && (StealHelper::InStealPosition(m_player, *ball, cachedSkill) || arrived)) {
        m_player.m_cachedSkillInstance = nullptr;
        Steal(cachedSkill);
    }
    // Ends the assist only when the player really is in the steal state. Otherwise it stays on,
    // and the next update can try again.
    if (PlayerIsIn(State::eSteal)) m_assist.Disable();
}

}  // namespace hc
