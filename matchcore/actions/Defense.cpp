/*
 * Moves a defender in the stance, in his answer to a crossover or drive, and while he disturbs a
 * shooter. The stance tests at each update whether it may go on, picks a clip by the direction of
 * movement, and knocks back a ball holder who runs into it. For the answer, Follow() stores the
 * crosser, target and time, InitState() derives collision, speed and clip from them, and only then
 * does SetState() enter the state. Update() moves him until the time is up, and Collide() then
 * settles what happens to the crosser. Disturbing lasts for one clip unless a command ends it
 * sooner.
 */
#include "matchcore/actions/Defense.h"

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/ReactionStates.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;
using enum core::AnimType;

// ---------------------------------------------------------------------------------------------------------- the stance

PlayerState_Defense::PlayerState_Defense(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eDefense) {
    // The keys are the results of _GetDefenseType(), so both must change together.
    m_mapAnimType = {{N_TYPE_0, Name("defenseStand")},
                     {N_TYPE_1, Name("defenseForward")},
                     {N_TYPE_2, Name("defenseLeft")},
                     {N_TYPE_3, Name("defenseRight")},
                     {N_TYPE_4, Name("defenseBackward")}};
    for (const Command cmd : {Command::Steal, Command::Block, Command::Rebound, Command::BodyThrowCatch,
                              Command::Defense, Command::ReboundingBall}) {
        AddValidStateTrasition(cmd);
    }
}

void PlayerState_Defense::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    const PlayerMovement& movement = m_player.mMovements[static_cast<size_t>(PlayerMovement::Type::eDefense)];
    // The speed is copied on entry, so a change to the movement's attributes takes effect only
    // when the stance is next entered.
    m_fSpeedDefense = movement.mAttr.m_curSpeed;
    m_turningSpeed = movement.mAttr.m_TurningSpeed;
    m_animType = N_TYPE_0;
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, false);
    // Without a wait left over from an earlier stance, the first change of clip can happen at
    // once.
    m_changeTypeCD = Number::zero;
    // GoesOn() ends the stance for a player whose move type is eMT_Stand, so one who was standing
    // needs the new type before the first update.
    m_player.m_moveType = core::MoveType::eMT_Defense;
}

bool PlayerState_Defense::GoesOn() const {
    const UBasketball* ball = m_ball();
    // Update() uses the ball and the command without further null tests once this has returned
    // true.
    return m_player.m_team->m_role == MatchRole::eDefense && ball && ball->m_ballState() != BallState::eLoseBall &&
           m_player.m_toSkillInstance && !m_player.m_bWithBall() && m_player.m_moveType != core::MoveType::eMT_Stand;
}

void PlayerState_Defense::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    if (!GoesOn()) {
        m_stateMachine.SetState(State::eStand);
        return;
    }
    const core::AnimType type = _GetDefenseType();
    // A change to a moving clip blocks further changes for 0.3 seconds, so that a wavering stick
    // doesn't restart clips constantly. If he goes forward and turns left after 0.1 seconds, the
    // left clip waits for the other 0.2. A change to the standing clip starts no wait, so he can
    // set off again immediately.
    if (type != m_animType && m_changeTypeCD <= Number::zero) {
        m_animType = type;
        if (type != N_TYPE_0) m_changeTypeCD = Number::Parts(0, 300);
        m_curAction = clipOf(type);
        m_player.animMgr->CrossFade(m_curAction, false);
    }
    m_changeTypeCD -= fDeltaTime;

    Player* holder = m_ball()->m_owner();
    // This is tested at each update, but not while the ball has to be checked.
    if (holder && !m_match.m_ruler->m_bToCheckBall && _IsDefended(*holder)) {
        auto* knocked = holder->m_StateMachine->GetState<PlayerState_Knocked>(State::eKnocked);
        knocked->m_bToHoldBall = true;
        holder->m_StateMachine->SetState(knocked);
    }
    const Player* man = m_player.m_defenseTarget;
    const Vector3 faceTo = man ? m_player.GetDirToOther(man) : m_player.forward();
    // The speed follows the current direction and not the clip, so moving backward slows him to
    // three quarters even while the clip is still waiting to change.
    const Number backward = type == N_TYPE_4 ? Number::Parts(0, 750) : Number::one;
    // With no movement input the velocity is zero, and he only turns towards his opponent.
    m_player.MoveTowards(faceTo, m_turningSpeed, fDeltaTime,
                         m_player.moveDirection.normalized() * (m_fSpeedDefense * backward));
    _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
}

core::AnimType PlayerState_Defense::_GetDefenseType() const {
    const Vector3 way = m_player.moveDirection.normalized();
    if (way == Vector3::zero) return N_TYPE_0;
    const Number angle = Vector3::Angle(m_player.forward(), way);
    // Between 0 and 180 degrees, up to 45 is forward, above 45 to 90 is sideways, and the rest is
    // backward. So 30 gives N_TYPE_1, 70 gives N_TYPE_2 or N_TYPE_3, and 120 gives N_TYPE_4.
    if (angle == Number::zero || angle >= Math::HALF_CIRCLE) return N_TYPE_0;
    if (angle <= Number::FromInt(45)) return N_TYPE_1;
    if (angle > Math::QTR_CIRCLE) return N_TYPE_4;
    // With forward (0, 0, 1) and a way of (-1, 0, 0), y is 1, which means left.
    return Vector3::Cross(way, m_player.forward()).y > Number::zero ? N_TYPE_2 : N_TYPE_3;
}

// Whether the ball's holder runs into the defender's body, and not past it.
bool PlayerState_Defense::_IsDefended(const Player& target) const {
    constexpr Number kReach = Number::half;
    constexpr Number kHalfBody = Number::half;
    const PlayerStateType state = target.m_StateMachine->curStateType();
    // Only a running or rushing holder within half a unit can be stopped, and not one who faces
    // the same way as the defender.
    if (m_player.GetDistToOther(&target) > kReach || (state != State::eRun && state != State::eRush) ||
        Vector3::Dot(m_player.forward(), target.forward()) > Number::zero) {
        return false;
    }
    const auto sideOf = [&](const Vector3& edge) {
        const Vector3 toEdge = MatchUtils::HorizonalNormalized(edge, target.position());
        return Vector3::Cross(toEdge, target.moveDirection).y;
    };
    const Vector3 half = m_player.right() * kHalfBody;
    // The sign tells on which side of the holder's path an edge of the body lies. Opposite signs
    // mean that the path crosses the body: 0.4 and -0.3 give -0.12, so he is stopped. With 0.8 and
    // 0.2 both edges are on one side, and he gets past.
    return sideOf(m_player.position() + half) * sideOf(m_player.position() - half) <= Number::zero;
}

// ----------------------------------------------------------------------------------------------- answer to a crossover

PlayerState_DefenseCross::PlayerState_DefenseCross(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eDefenseCross) {
    m_mapAnimType = {{N_TYPE_0, Name("defencseCrossL")}, {N_TYPE_1, Name("defencseCrossR")}};
}

void PlayerState_DefenseCross::Follow(Player& defender, Player& crosser, const Vector3& targetPos, Number time) {
    auto* answer = defender.m_StateMachine->GetState<PlayerState_DefenseCross>(State::eDefenseCross);
    // InitState() changes targetPos and time in place, so both must be assigned anew before each
    // call. It also has to run before SetState(), because OnEnter() reads the clip type and the
    // time.
    answer->crosser = &crosser;
    answer->targetPos = targetPos;
    answer->time = time;
    answer->InitState();
    defender.m_StateMachine->SetState(answer);
}

Number PlayerState_DefenseCross::_CalcCrossCollideRate(const Player& crosser, const Player& defender) {
    return defender.match->tables->hedge.crossOverToCollide.Calc(AttrOf(defender, AttrSymbol::steal),
                                                                 AttrOf(crosser, AttrSymbol::control));
}

void PlayerState_DefenseCross::InitState() {
    collided = false;
    // A forced collision skips the draw, so it takes one number fewer from the match's generator.
    toCollide = mustCollide;
    if (!toCollide) {
        const Number drawn = m_match.m_random->value();
        toCollide = drawn < _CalcCrossCollideRate(*crosser, m_player);
    }
    if (toCollide) {
        // For a collision, the target moves half a unit from the crosser's end position towards
        // the basket, which puts the defender in his way.
        targetPos += MatchUtils::HorizonalNormalized(m_basket->m_vShootTarget(), targetPos) * Number::half;
    }
    // The defender arrives a little after the crosser: 0.8 seconds become 0.896.
    time *= Number::Parts(1, 120);
    const Vector3 way = MatchUtils::Horizontal(targetPos - m_player.position());
    dirMove = way.normalized();
    // He stops half a unit short of the target. For a distance of 2.3 and a time of 0.9, the speed
    // is 1.8 / 0.9 = 2. The time must not be zero.
    speed = (way.magnitude() - Number::half) / time;
    // The defender faces away from the basket, so a move to the left of the basket's direction is
    // one to his own right, and takes the right-hand clip.
    m_animType = Vector3::Cross(m_player.dirToBasket, dirMove).y < Number::zero ? N_TYPE_1 : N_TYPE_0;
    m_player.set_forward(-crosser->forward());
}

void PlayerState_DefenseCross::OnEnter(PlayerState* lastState) {
    static const Name kBlock{"block"};
    PlayerState::OnEnter(lastState);
    m_curAction = clipOf(m_animType);
    const Number eventTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kBlock);
    // The speed is chosen so that the clip's key frame falls on the moment of arrival: a key frame
    // at 0.45 seconds and a time of 0.9 give half speed.
    const Number playSpeed = eventTime / time;
    Debug::LogFormat("DefenseCross, Action:{0} EventTime:{1} Time:{2} PlayerSpeed:{3}", m_curAction, eventTime, time,
                     playSpeed);
    m_player.animMgr->CrossFade(m_curAction, playSpeed, false);
    elapsedTime = Number::zero;
}

void PlayerState_DefenseCross::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    m_player.MoveTowards(dirMove, m_turningSpeed, fDeltaTime, dirMove * speed);
    // `collided` marks the arrival even if there is no collision, so this block runs once per
    // answer. Afterwards the rest of the clip plays at normal speed and he stands still.
    if (!collided && elapsedTime >= time) {
        collided = true;
        if (toCollide) Collide();
        if (m_player.animMgr->IsPlaying(m_curAction)) {
            m_player.animMgr->SetSpeed(m_curAction, Number::one);
        } else {
            Debug::LogErrorFormat("Action is not playing on collide. ElapsedTime:{0}", elapsedTime);
        }
        dirMove = Vector3::zero;
        speed = Number::zero;
    }
    elapsedTime += fDeltaTime;
}

// Decides by strength whether the crosser, the player with the ball, falls or is only knocked back. strengthOf() sets
// `addition` only for a player who is carrying out a skill. The defender isn't, so `addition` still contains the bonus
// from the crosser's skill, and the defender gets that bonus, too. Don't change this: other game clients do the same,
// and all must compute the same match.
void PlayerState_DefenseCross::Collide() {
    uint32_t addition = 0;
    const auto strengthOf = [&](const Player& player) {
        player.m_skillSystem->HegdingToValue(SkillAddition::strength, addition);
        return Number::FromInt(player.GetAttr(AttrSymbol::strength) + addition) *
               m_match.GetAttrReduceScale(AttrSymbol::strength, &player);
    };
    // The crosser must be evaluated first, since the second call reuses `addition`. With strengths
    // of 100 and 90 and a skill bonus of 20, the values before scaling are 120 and 110.
    const Number crossing = strengthOf(*crosser);
    const Number defending = strengthOf(m_player);
    Debug::LogFormat("突破者力量值:{0}", crossing);
    Debug::LogFormat("防守者力量值:{0}", defending);
    const Number stands = m_match.tables->hedge.collide.Calc(defending, crossing);
    Debug::LogFormat("防守成功对冲值:{0}", stands);
    // The table gives the defender's chance to hold out, so 0.7 leaves the crosser a 0.3 chance of
    // falling, before AdjustRate().
    Number fall = Number::one - stands;
    const Number drawn = m_match.m_random->value();
    const bool isChance = random.AdjustRate(fall);
    if (drawn < fall && !dontFall) {
        crosser->m_StateMachine->SetState(State::eFallLostBall);
        m_player.SetPlayerEvent(PlayerEventType::Converse);
    } else {
        auto* knocked = crosser->m_StateMachine->GetState<PlayerState_Knocked>(State::eKnocked);
        knocked->m_bToHoldBall = true;
        crosser->m_StateMachine->SetState(knocked);
    }
    // dontFall isn't considered here, so a draw that would have brought the crosser down counts
    // even if he was kept on his feet.
    if (isChance && drawn < fall) random.SumValue();
}

void PlayerState_DefenseCross::_OnActionDone() {
    m_stateMachine.SetState(State::eStand);
}

// ------------------------------------------------------------------------------------------------------------- disturb

PlayerState_Disturb::PlayerState_Disturb(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eDisturb) {
    m_mapAnimType = {{N_TYPE_0, Name("disturb")}};
    // Unlike the stance, this state doesn't accept the rebounding commands or the defense command.
    for (const Command cmd : {Command::Steal, Command::Block, Command::BodyThrowCatch}) AddValidStateTrasition(cmd);
}

void PlayerState_Disturb::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_rotateTo = RotateTo::eDefenseTarget;
    m_animType = N_TYPE_0;
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, false);
}

void PlayerState_Disturb::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
}

void PlayerState_Disturb::_OnActionDone() {
    m_stateMachine.SetState(State::eStand);
}

}  // namespace hc
