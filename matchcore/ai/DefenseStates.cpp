/*
 * Runs the computer's defense as states that propose transitions, with odds, to a shared AISystem.
 * While guarding, OnTick() makes the decisions and Update() repeats the chosen skill between
 * ticks. Post defense and stealing decide in Update() itself and return to guarding by proposing
 * eDefense. The states take their opponent from m_defenseTarget and do nothing against him while
 * it is null. Flags carry a choice from one call to the next, so that a situation isn't judged
 * afresh each time.
 */
#include "matchcore/ai/DefenseStates.h"

#include "base/Debug.h"
#include "matchcore/actions/BackToBack.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerCollider.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using core::PositionType;
using IM::Number;
using IM::Vector3;

namespace {

SkillInstance* DefenseSkill(const Player& player) {
    return player.m_skillSystem->GetFirstBasicSkill(Command::Defense);
}

bool IsStandingWithBall(PlayerStateType state) {
    return state == PlayerStateType::eHold || state == PlayerStateType::eStand;
}

}  // namespace

// ---------------------------------------------------------------------------------------------------------- AI_Defense

void AI_Defense::Update(Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    // Overwrites the player's request even with null, so a skill that the last tick didn't choose
    // is withdrawn here.
    m_player.m_toSkillInstance = m_toSkillInstance;
}

void AI_Defense::OnTick() {
    // Cleared before the early returns, so a tick that ends early also drops the previous skill.
    m_toSkillInstance = nullptr;
    m_decidedOnHoldTime += m_system.AI.delay;
    const Player* attacker = m_player.m_defenseTarget;
    if (!attacker) return;

    const UBasketball* ball = m_match.mCurScene->mBall();
    // Must come before the branches below, so that outdated flags are cleared even in a tick that
    // ends with a run for the ball.
    ForgetPastDecisions(ball);
    if (AIUtils::ShouldTraceBall(ball, m_player)) {
        m_system.SetTransaction(Type::eIdle);
        return;
    }
    if (m_player.m_team->m_role != MatchRole::eDefense) {
        m_system.SetTransaction(Type::ePositioning);
        return;
    }
    Guard(*attacker);
    // A fresh decision about the opponent ends the tick, so a block isn't considered until a later
    // one.
    if (DecideOnAttacker(*attacker)) return;

    const UBasketball* shotBall = m_ball();
    const Player* owner = shotBall ? shotBall->m_owner() : nullptr;
    if (WantsToHelp(owner)) {
        // The draw for a block is made once and kept while WantsToHelp() stays true. Against a
        // holder who isn't his own opponent, that method draws at each tick, so a failed draw
        // there also ends the decision and the next success draws again.
        if (!m_decidedToBlock) DecideToBlock();
        ReactToAttack(*owner);
    } else {
        m_decidedToBlock = false;
    }
}

void AI_Defense::ForgetPastDecisions(const UBasketball* ball) {
    constexpr Number kHoldDecisionTime = Number::two;
    // While nobody owns the ball, only the time limit below can clear a flag.
    const Player* owner = ball ? ball->m_owner() : nullptr;
    if (owner) {
        const PlayerStateType state = owner->m_StateMachine->curStateType();
        if (state != State::ePrepareToShoot) m_decidedOnPrepareShoot = false;
        if (state != State::eBackToBackForward) m_decidedOnBackToBack = false;
        if (!IsStandingWithBall(state)) m_decidedOnHold = false;
    }
    // The time grows by AI.delay per tick. With a delay of 0.5, the fourth tick after the decision
    // reaches 2.0 and keeps the flag; the fifth reaches 2.5 and clears it, early enough for
    // DecideOnAttacker() to decide again in that same tick.
    if (m_decidedOnHoldTime > kHoldDecisionTime) m_decidedOnHold = false;
}

// Sends him to a point between his opponent and the basket. Near the basket there is little space, so he stands closer
// to the opponent.
void AI_Defense::Guard(const Player& attacker) {
    constexpr Number kUnderBasket = Number::Parts(2, 100);
    const Vector3& basket = m_basket.m_vShootTarget();
    const Vector3 way = MatchUtils::Horizontal(basket - attacker.position());
    const Vector3 direction = way.normalized();
    const Vector3 guardPoint = attacker.position() + direction * m_fDefenseDist;
    if (MatchUtils::HorizonalDistance(basket, guardPoint) <= kUnderBasket) {
        // With the opponent 5 m from the basket, the guard point is 3.5 m from it and is used as
        // it is. At 3 m it would be 1.5 m from the basket, so he stands 2.1 m from it instead, or
        // nearer if that would leave less than MIN_DIST to the opponent.
        const Number room = way.magnitude() - PlayerMoveCollider::MIN_DIST;
        PlayerTryMoveToTarget(basket - direction * IM::Math::Min(kUnderBasket, room));
    } else {
        PlayerTryMoveToTarget(guardPoint);
    }
}

bool AI_Defense::DecideOnAttacker(const Player& attacker) {
    constexpr Number kBackToBackDist = Number::Parts(2, 200);
    const Number dist = m_player.GetDistToOther(&attacker);
    const PlayerStateType state = attacker.m_StateMachine->curStateType();
    if (state == State::eBackToBackForward && dist <= kBackToBackDist) {
        // Returning false leaves the earlier proposal alone and lets OnTick() go on to the block.
        if (m_decidedOnBackToBack) return false;
        DecideOnBackToBack();
        return true;
    }
    if (attacker.m_bWithBall() && IsStandingWithBall(state)) {
        if (m_decidedOnHold) return false;
        DecideOnHold(attacker);
        return true;
    }
    const UBasketball* ball = m_match.mCurScene->mBall();
    const bool isLoose = ball && ball->m_ballState() == BallState::eLoseBall;
    // Two players who face each other have forward directions 180 degrees apart, so an angle above
    // 90 means that they are roughly face to face, or back to back.
    if (!isLoose && dist < Number::two &&
        Vector3::Angle(m_player.forward(), attacker.forward()) > IM::Math::QTR_CIRCLE) {
        // Sets both fields: the player's takes effect at once, and the state's is what Update()
        // repeats until the next tick.
        m_player.m_toSkillInstance = m_toSkillInstance = DefenseSkill(m_player);
    }
    return false;
}

void AI_Defense::DecideOnBackToBack() {
    // The odds of meeting him in the post are 80 for PT_SF, 150 for PT_C and PT_PG, and 50 for the
    // others, against 50 for guarding on.
    int odds = 50;
    if (m_player.m_position == PositionType::PT_SF) odds += 30;
    if (m_player.m_position == PositionType::PT_C || m_player.m_position == PositionType::PT_PG) odds += 100;
    m_system.SetTransaction(Type::eDefenseBack, Number::FromInt(odds));
    m_system.SetTransaction(Type::eDefense, Number::FromInt(50), true);
    m_decidedOnBackToBack = true;
}

void AI_Defense::DecideOnHold(const Player& attacker) {
    ProposeSteal(AIUtils::GetStealRate(m_player, attacker));
    m_decidedOnHold = true;
    m_decidedOnHoldTime = Number::zero;
}

void AI_Defense::ProposeSteal(Number rate) {
    // Splits DEFAULT_ODDS between the two: a rate of 0.3 gives 30% of it to the steal and 70% to
    // guarding. The rate must not exceed one, or the odds of guarding turn negative.
    if (rate > Number::zero) m_system.SetTransaction(Type::eSteal, rate * AISystem::DEFAULT_ODDS);
    m_system.SetTransaction(Type::eDefense, (Number::one - rate) * AISystem::DEFAULT_ODDS);
}

// Whether the ball's holder attacks, and this player reacts to the attack. A player always reacts to his own opponent.
// He reacts to another holder only if that one is near, and then a random number decides.
bool AI_Defense::WantsToHelp(const Player* owner) {
    constexpr Number kHelpDist = Number::FromInt(3);
    if (!owner) return false;
    if (owner != m_player.m_defenseTarget) {
        const auto chance = [](PositionType position) {
            switch (position) {
                case PositionType::PT_PF:
                case PositionType::PT_C:
                    return Number::Parts(0, 750);
                case PositionType::PT_SF:
                    return Number::Parts(0, 600);
                case PositionType::PT_PG:
                case PositionType::PT_SG:
                    return Number::Parts(0, 400);
                default:
                    return Number::zero;
            }
        };
        // Drawn before the distance is checked, so the number of draws doesn't depend on it. A
        // value of 0.6 lets a PT_C help (limit 0.75), but not a PT_PG (limit 0.4).
        const Number value = m_match.m_random->value();
        if (value >= chance(m_player.m_position) || m_player.GetDistToOther(owner) >= kHelpDist) return false;
    }
    return AIUtils::IsAttacking(*owner);
}

void AI_Defense::DecideToBlock() {
    constexpr Number kBlockRate = Number::half;
    m_devBlockTime = m_system.AI.devTimeBlock;
    m_bToBlock = m_match.m_random->value() < kBlockRate;
    m_decidedToBlock = true;
    Debug::LogFormat("{0}Block time dev:{1} To block rate: {2} value {3}", m_player.m_name, m_devBlockTime, kBlockRate,
                     m_bToBlock);
}

void AI_Defense::ReactToAttack(const Player& owner) {
    // Outside the holder's zones he can't disturb the shot, so he first runs to a point 1.5 m in
    // front of where the holder faces.
    if (owner.m_AOD->GetStateByPlayer(&m_player) == AOD::Zone::eInvalid) {
        PlayerTryMoveToTarget(owner.position() + owner.forward() * m_fDefenseDist);
        m_system.SetTransaction(Type::eDefense);
    } else if (owner.m_StateMachine->IsIn(State::ePrepareToShoot) && !m_decidedOnPrepareShoot && !m_bToBlock) {
        if (&owner == m_player.m_defenseTarget) {
            const Number rate = AIUtils::GetStealRate(m_player, owner);
            Debug::LogFormat("{0} Steal rate: {1}", m_player.m_name, rate);
            ProposeSteal(rate);
        }
        // Set for any holder, so the chance to steal is weighed at most once while a shot is
        // prepared.
        m_decidedOnPrepareShoot = true;
    }
    const PlayerState* state = m_player.m_StateMachine->m_curState();
    // The steal above needs m_bToBlock to be false and the block needs it to be true, so one call
    // never proposes both.
    if (m_bToBlock && state && state->IsCommandValid(Command::Block) &&
        AIUtils::CanBlock(m_player, owner, m_devBlockTime, m_blockTimingRatio, m_ball())) {
        m_system.SetTransaction(Type::eBlock);
    }
}

// ------------------------------------------------------------------------------------------------------ AI_DefenseBack

void AI_DefenseBack::Update(Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    Player* attacker = m_player.m_defenseTarget;
    if (!attacker) return;
    const PlayerStateType state = attacker->m_StateMachine->curStateType();
    switch (state) {
        case State::eBackTurnRun:
            ReactToSpin(*attacker);
            toDefenseMoving = false;
            // Returns before toBlockCrossing is reset below; otherwise he would guess again in
            // every update of the same spin.
            return;
        case State::eBackCompete:
        case State::eBackToBack:
        case State::eBackToBackForward:
            ReactToBackingIn(*attacker);
            // Only eBackToBackForward keeps the choice to stay in front. In the other two states
            // the next update draws again, until the draw sends him into the opponent's path.
            if (state != State::eBackToBackForward) toDefenseMoving = false;
            break;
        case State::eBackToStand:
            m_player.m_toSkillInstance = DefenseSkill(m_player);
            toDefenseMoving = false;
            break;
        default:
            m_system.SetTransaction(Type::eDefense);
            toDefenseMoving = false;
            break;
    }
    toBlockCrossing = false;
}

// Reacts to an opponent who backs in. A random number decides: either this player steps into the opponent's path and
// leans against him, or he stays in front of him at a distance.
void AI_DefenseBack::ReactToBackingIn(const Player& attacker) {
    if (PlayerIsIn(State::eBackBlock)) return;
    if (toDefenseMoving) {
        m_player.m_toSkillInstance = DefenseSkill(m_player);
        StayInFront(attacker);
        return;
    }
    if (!toBlockMoving) {
        toDefenseMoving = m_match.m_random->value() < Number::half;
        if (toDefenseMoving) {
            StayInFront(attacker);
            return;
        }
        // From now on each update steers him half a metre in front of the opponent, without a new
        // draw, until ArriveAtMoveTarget() starts the contact.
        toBlockMoving = true;
    }
    PlayerTryMoveToTarget(attacker.position() + attacker.dirToBasket * Number::half);
}

void AI_DefenseBack::StayInFront(const Player& attacker) {
    const Vector3 point = attacker.position() + attacker.dirToBasket * Number::two;
    // The metre of slack spares him a new move for each small shift of the opponent.
    if (MatchUtils::HorizonalDistance(point, m_player.position()) > Number::one) PlayerTryMoveToTarget(point);
}

// Reacts to an opponent who spins past him: guesses on which side, and moves there. He guesses once for each spin.
void AI_DefenseBack::ReactToSpin(Player& attacker) {
    if (toBlockCrossing) return;
    const Number value = m_match.m_random->value();
    const auto* spin = attacker.m_StateMachine->GetState<PlayerState_BackTurnRun>(State::eBackTurnRun);
    // With a devRateDefCross of 0.2, values above 0.8 fool him, about one spin in five.
    const bool isFooled = value > Number::one - m_system.AI.devRateDefCross;
    // For a turn to the left, a correct guess gives true != false, so one, the left side; a fooled
    // one gives minus one, the right side.
    const Number side = spin->isTurnLeft != isFooled ? Number::one : Number::minus_one;
    const Vector3& toBasket = attacker.dirToBasket;
    const Vector3 left = IM::Quaternion::AngleAxis(-IM::Math::QTR_CIRCLE, Vector3::up) * toBasket;
    PlayerTryMoveToTarget(attacker.position() + toBasket * AI_Defense::m_fDefenseDist + left * Number::two * side);
    toBlockCrossing = true;
}

void AI_DefenseBack::ArriveAtMoveTarget() {
    Player* attacker = m_player.m_defenseTarget;
    // A move made by StayInFront() has no effect here, because toBlockMoving is false while he
    // keeps his distance.
    if (!toBlockMoving || !attacker) return;
    auto* block = m_player.m_StateMachine->GetState<PlayerState_BackBlock>(State::eBackBlock);
    // Set before SetState(), so that the state already knows its opponent when it starts.
    block->m_competor = attacker;
    m_player.m_StateMachine->SetState(block);
    toBlockMoving = false;
}

void AI_DefenseBack::OnExit() {
    Debug::Log("Exit defense back.");
}

// ------------------------------------------------------------------------------------------------------------ AI_Steal

void AI_Steal::Update(Number fDeltaTime) {
    constexpr Number kStealDist = Number::Parts(1, 500);
    if (stealed || bypass) {
        // Waits for a running steal to end. If the request never led to one, he goes back to
        // guarding in the next update.
        if (!PlayerIsIn(State::eSteal)) m_system.SetTransaction(Type::eDefense);
        return;
    }
    const Player* target = m_player.m_defenseTarget;
    if (!target) return;
    const Number dist = m_player.GetDistToOther(target);
    // The deviation makes him misjudge the distance as shorter: with 0.2, a real 1.8 m counts as
    // 1.44 m and he already tries.
    if (dist * (Number::one - m_system.AI.devDistFront) < kStealDist) {
        if (!RequestSkill(Command::Steal)) WarnNoSkill(Command::Steal);
        // Set even if the request fails, so he tries once for each time he enters this state.
        stealed = true;
    } else {
        PlayerTryMoveToTarget(target->position());
    }
}

void AI_Steal::OnExit() {
    // Withdraws the request, so that a steal doesn't carry over into the next state.
    m_player.m_toSkillInstance = nullptr;
}

}  // namespace hc
