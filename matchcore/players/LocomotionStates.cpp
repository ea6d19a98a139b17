/*
 * In these states, OnEnter picks a clip by the hand that holds the ball and sets the player's
 * movement flags, and Update reads input, stamina and pending skills to move him or request
 * another state. Standing and running can also accompany a parallel action, and then they leave
 * pending skills to it. m_bMovedWithBall links the states: running or rushing with the ball sets
 * it, and holding the ball afterwards allows fewer commands. The order of the checks in Update is
 * the priority of the transitions.
 */
#include "matchcore/players/LocomotionStates.h"

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/players/Stamina.h"

namespace hc {

using IM::Number;
using IM::Vector3;
using enum core::AnimType;
using enum core::MoveType;

namespace {

// The commands that a player can carry out while he stands, runs or sprints.
constexpr Command MOVE_SET[] = {
    Command::Shoot,    Command::CrossOver,       Command::Dunk,          Command::Layup,
    Command::Pass,     Command::Defense,         Command::Rebound,       Command::RequireBall,
    Command::Steal,    Command::PickAndRoll,     Command::Block,         Command::BodyThrowCatch,
    Command::CutIn,    Command::BackToBack,      Command::Boxout,        Command::FollowingDunk,
    Command::Alleyoop, Command::RequireAlleyoop, Command::ReboundingBall};

// Changes the height alone, so the player doesn't shift sideways.
void SnapToFloor(Player& player) {
    player.set_position({player.position().x, Number::zero, player.position().z});
}
// Accepts tiny deviations from zero. Standing then removes them with SnapToFloor, but doesn't pull
// down a player who is clearly in the air.
bool IsOnFloor(const Player& player) {
    return Number::Approximately(player.position().y, Number::zero);
}

// Whether the player is a power forward or a centre. These positions have their own running clips.
bool IsBigMan(const Player& player) {
    return player.m_position == core::PositionType::PT_PF || player.m_position == core::PositionType::PT_C;
}

}  // namespace

void PlayerState_None::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_player.animMgr->Stop();
}

// ------------------------------------------------------------------------------------------------------------ standing

PlayerState_Stand::PlayerState_Stand(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eStand) {
    m_mapAnimType = {{N_TYPE_1, Name("stand")},
                     {N_TYPE_2, Name("defense")},
                     {B_TYPE_1, Name("standWithBallL")},
                     {B_TYPE_2, Name("standWithBallR")}};
    for (const Command cmd : MOVE_SET) AddValidStateTrasition(cmd);
}

// The hand with the ball decides first. The defence clip needs a defending team, a ball with an
// owner and a direct opponent. The choice is also kept in m_animType, by which Update recognises
// the defence stance.
Name PlayerState_Stand::DetermineAction() {
    const UBasketball* ball = m_ball();
    if (m_player.m_eHandWithBall == PlayerHandWithBall::eRight) {
        m_animType = B_TYPE_2;
    } else if (m_player.m_eHandWithBall == PlayerHandWithBall::eLeft) {
        m_animType = B_TYPE_1;
    } else if (m_player.m_team->m_role == MatchRole::eDefense && ball && ball->m_owner() && m_player.m_defenseTarget) {
        m_animType = N_TYPE_2;
    } else {
        m_animType = N_TYPE_1;
    }
    return clipOf(m_animType);
}

void PlayerState_Stand::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_curAction = DetermineAction();
    m_player.animMgr->CrossFade(m_curAction, false);
    // Update compares against this to notice that the player has gained or lost the ball while
    // standing.
    m_bOrigWithBall = m_player.m_bWithBall();
    m_player.m_bOnGround = true;
    m_player.set_m_dir(-1);
    // A direction of -1 means no direction input. Running goes back to standing on this value.
    m_player.m_curInputDir = -1;
    // Clears an earlier run or rush, which Update would otherwise take as a wish to move on.
    m_player.m_moveType = eMT_Stand;
}

void PlayerState_Stand::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    const bool isParallel = m_stateMachine.IsInParallelState();
    // A pending skill comes before movement. During a parallel action it isn't started from here,
    // but it still blocks the movement below.
    if (m_player.m_toSkillInstance && !isParallel) {
        _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
        return;
    }
    if (IsOnFloor(m_player)) SnapToFloor(m_player);
    if (m_player.moveDirection != Vector3::zero && !m_player.m_toSkillInstance) {
        if (m_player.m_moveType == eMT_Rush) {
            // Rushing has an entry price, and PlayerState_Rush takes the same amount when it is
            // entered. Without enough stamina the player stays here, and listeners are told in
            // each update in which he still tries.
            if (m_player.m_stamina->m_curStamina >= m_player.m_skillSystem->m_startRushStamina) {
                m_stateMachine.SetState(State::eRush);
                return;
            }
            m_player.Notify(&IPlayerListener::OnInsufficientStamina);
        } else if (m_player.m_moveType == eMT_Run) {
            // Running can go on beside a parallel action, so it is requested as a parallel state,
            // unlike rushing.
            m_stateMachine.SetParallalState(State::eRun);
            return;
        }
    }
    if (m_player.m_moveType == eMT_Defense) {
        m_stateMachine.SetState(State::eDefense);
    } else if (m_player.m_bWithBall() != m_bOrigWithBall && !isParallel) {
        // Enters standing again so that the clip fits the hand, or the lack of a ball.
        m_stateMachine.SetState(State::eStand, true);
    } else if (m_animType == N_TYPE_2) {
        // The defender keeps turning to his opponent while the stance lasts. Once the ball has no
        // owner, standing is entered again and DetermineAction falls back to the plain clip.
        if (m_player.m_defenseTarget) m_player.FaceTo(m_player.m_defenseTarget->position());
        const UBasketball* ball = m_ball();
        if (!ball || !ball->m_owner()) m_stateMachine.SetState(State::eStand, true);
    }
}

// Has no defence clip, whatever the team's role, and returns the clip without setting m_animType.
Name PlayerState_Stand_Simple::DetermineAction() {
    switch (m_player.m_eHandWithBall) {
        case PlayerHandWithBall::eLeft:
            return clipOf(B_TYPE_1);
        case PlayerHandWithBall::eRight:
            return clipOf(B_TYPE_2);
        default:
            return clipOf(N_TYPE_1);
    }
}

PlayerState_PractiseLayupDunk_Stand::PlayerState_PractiseLayupDunk_Stand(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eStand) {
    // Block is the one command that this state adds.
    AddValidStateTrasition(Command::Block);
}

// Without a direct opponent the answer is false. Otherwise he must be closer than 1; a distance of
// exactly 1 doesn't count.
bool PlayerState_PractiseLayupDunk_Stand::IsEncounterOffense() const {
    return m_player.m_defenseTarget && m_player.GetDistToOther(m_player.m_defenseTarget) < Number::one;
}

Name PlayerState_PractiseLayupDunk_Stand::DetermineAction() {
    static const Name kDefense{"defense"};
    static const Name kStand{"stand"};
    return m_encounterOffense ? kDefense : kStand;
}

void PlayerState_PractiseLayupDunk_Stand::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    // Must come before DetermineAction, which reads the stored result and doesn't measure again.
    m_encounterOffense = IsEncounterOffense();
    m_curAction = DetermineAction();
    m_player.animMgr->CrossFade(m_curAction, false);
    m_player.m_bOnGround = true;
}

void PlayerState_PractiseLayupDunk_Stand::Update(Number fDeltaTime) {
    if (IsOnFloor(m_player)) SnapToFloor(m_player);
    const bool isMoving = !Number::Approximately(m_player.moveDirection.magnitude(), Number::zero);
    if (isMoving && !m_player.m_toSkillInstance) m_stateMachine.SetState(State::eRun);
    if (m_player.m_defenseTarget) m_player.FaceTo(m_player.m_defenseTarget->position());
    // Enters the state again when the opponent crosses the distance limit. If he comes from 1.2 to
    // 0.9, the clip changes from "stand" to "defense".
    if (IsEncounterOffense() != m_encounterOffense) m_stateMachine.SetState(State::eStand, true);
    _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
}

// ---------------------------------------------------------------------------------------------------- holding the ball

PlayerState_Hold::PlayerState_Hold(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eHold) {
    m_mapAnimType = {{B_TYPE_0, Name("standWithBallLR")}};
    for (const Command cmd : {Command::Shoot, Command::Dunk, Command::Layup, Command::Pass, Command::Alleyoop}) {
        AddValidStateTrasition(cmd);
    }
}

// Before the player has dribbled, every command is allowed. Afterwards BackToBack depends on how
// this state was entered, and the base class decides on the others.
bool PlayerState_Hold::IsCommandValid(Command cmd) const {
    if (!m_player.m_bMovedWithBall) return true;
    return cmd == Command::BackToBack ? m_mayPostUp : PlayerState::IsCommandValid(cmd);
}

void PlayerState_Hold::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_animType = B_TYPE_0;
    // Fixed on entry, because m_bMovedWithBall can change while the state lasts. A player who
    // comes here from a dribble gets false.
    m_mayPostUp = !m_player.m_bMovedWithBall;
    m_curAction = clipOf(m_animType);
    const bool isFromCatch =
        lastState && (lastState->m_eState == State::eCatch ||
                      (lastState->m_eState == State::ePickup && lastState->m_animType != B_TYPE_3));
    // After a catch, or a pickup other than B_TYPE_3, the clip starts at once without a fade. From
    // other states, or with no last state, it fades in.
    if (isFromCatch) {
        m_blendMode = false;
        m_player.animMgr->Play(m_curAction, false);
    } else {
        m_player.animMgr->CrossFade(m_curAction, false);
    }
    // Holding the ball after a dribble means that he may not dribble again. Listeners learn this
    // on entry, with Command::None because no command caused it.
    if (m_player.m_bMovedWithBall) {
        m_match.Notify(&IGameMatchListener::OnSkillFailed, &m_player, Command::None, SkillFailReason::DoubleDribble);
    }
}

void PlayerState_Hold::Update(Number fDeltaTime) {
    constexpr Number kTurnFrom = Number::FromInt(10);
    if (!m_player.m_bWithBall()) {
        m_stateMachine.SetState(State::eStand);
        return;
    }
    // After a dribble the player can't run off; he can just turn on the spot. Deviations of up to
    // 10 degrees are ignored. PlayerState_LockTurn sets his forward to the same direction that is
    // compared here, so the angle is gone when he returns and the two states don't alternate.
    if (m_player.m_bMovedWithBall) {
        if (m_player.moveDirection != Vector3::zero &&
            Vector3::Angle(LockTurnHelper::GetLockTurnTo(m_player.m_dir()), m_player.forward()) > kTurnFrom) {
            m_stateMachine.SetState(State::eLockTurn);
        }
    } else if (m_player.m_enableMovement && m_player.m_dir() != -1) {
        // The first step uses up the dribble. It is recorded before the change of state, so the
        // next time he holds the ball, the stricter rules apply.
        m_player.m_bMovedWithBall = true;
        m_stateMachine.SetState(State::eRun);
    }
    _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
}

PlayerState_LockTurn::PlayerState_LockTurn(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eLockTurn) {
    m_mapAnimType = {{B_TYPE_0, Name("standWithBallLR")}};
}

// A state without duration: it turns the player at once and goes straight back to holding. The
// turn must come first, because PlayerState_Hold compares the player's forward with the input
// direction.
void PlayerState_LockTurn::OnEnter(PlayerState* lastState) {
    m_player.set_forward(LockTurnHelper::GetLockTurnTo(m_player.m_dir()));
    m_stateMachine.SetState(State::eHold);
}

// ------------------------------------------------------------------------------------------------------------- running

PlayerState_Run::PlayerState_Run(PlayerStateMachine& owner, GameMatch& match) : PlayerState(owner, match, State::eRun) {
    // Clips ending in _C are for power forwards and centres, those ending in _PG for the other
    // positions. B_TYPE_3 and B_TYPE_4 are not chosen as the running clip; _SwitchBall uses them
    // for the change of hands.
    m_mapAnimType = {
        {N_TYPE_1, Name("run_C")},           {N_TYPE_3, Name("run_PG")},          {N_TYPE_2, Name("backward")},
        {B_TYPE_1, Name("runWithBallL_C")},  {B_TYPE_2, Name("runWithBallR_C")},  {B_TYPE_5, Name("runWithBallL_PG")},
        {B_TYPE_6, Name("runWithBallR_PG")}, {B_TYPE_3, Name("runSwitchHandLR")}, {B_TYPE_4, Name("runSwitchHandRL")}};
    for (const Command cmd : MOVE_SET) AddValidStateTrasition(cmd);
}

void PlayerState_Run::OnEnter(PlayerState* lastState) {
    if (!IsOnFloor(m_player)) SnapToFloor(m_player);
    // Stored for Update, which enters the state again when the kind of run changes. It matters for
    // the clip if no hand holds the ball.
    m_type = _GetRunAction();
    const bool isParallel = m_stateMachine.IsInParallelState();
    const bool isBigMan = IsBigMan(m_player);
    const core::AnimType withoutBall = isBigMan ? N_TYPE_1 : N_TYPE_3;
    m_animType = withoutBall;
    if (m_player.m_eHandWithBall == PlayerHandWithBall::eRight) {
        m_animType = isBigMan ? B_TYPE_2 : B_TYPE_6;
    } else if (m_player.m_eHandWithBall == PlayerHandWithBall::eLeft) {
        m_animType = isBigMan ? B_TYPE_1 : B_TYPE_5;
    } else if (m_type == Type::eBackward) {
        m_animType = N_TYPE_2;
        if (!isParallel) m_player.m_bMovedWithBall = false;
    }
    // Running with the ball counts as a dribble. During a parallel action the flag is left as it
    // was.
    if (m_player.m_bWithBall() && !isParallel) m_player.m_bMovedWithBall = true;
    const auto profile =
        m_player.m_bWithBall() ? PlayerMovement::Type::eRunWithBall : PlayerMovement::Type::eRunWithoutBall;
    m_turningSpeed = m_player.mMovements[static_cast<size_t>(profile)].mAttr.m_TurningSpeed;
    // Must be set before GetPlaySpeed(), which halves the speed during a turn.
    m_isTurning = IsTurning();
    // During a parallel action, such as a pass, that action's clip moves the ball. So this clip is one without a ball.
    if (isParallel) m_animType = withoutBall;
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, GetPlaySpeed(), false);
    m_player.m_bOnGround = true;
    m_player.m_moveType = eMT_Run;
}

// Returns eBackward for a defender who moves away from his direct opponent and is at most half a metre from him,
// otherwise eFree.
PlayerState_Run::Type PlayerState_Run::_GetRunAction() const {
    const UBasketball* ball = m_ball();
    const Player* target = m_player.m_defenseTarget;
    // The angle lies between the way to the opponent and the way he moves: 0 is straight at him,
    // 180 straight away. At a distance of 0.4, an angle of 150 gives the backward run and 120 the
    // free one.
    const bool isBackward =
        ball && ball->m_owner() && target && m_player.m_team->m_role == MatchRole::eDefense &&
        m_player.GetDistToOther(target) <= Number::half &&
        Vector3::Angle(m_player.GetDirToOther(target), m_player.moveDirection) > Number::FromInt(135);
    return isBackward ? Type::eBackward : Type::eFree;
}

// A negative dot product means that the wanted direction is more than 90 degrees from the facing.
// Without a wanted direction there is no turn.
bool PlayerState_Run::IsTurning() const {
    const Vector3& wanted = m_player.lastOpDir();
    return wanted != Vector3::zero && Vector3::Dot(wanted, m_player.forward()) < Number::zero;
}

Number PlayerState_Run::GetPlaySpeed() const {
    const auto profile =
        m_player.m_bWithBall() ? PlayerMovement::Type::eRunWithBall : PlayerMovement::Type::eRunWithoutBall;
    const Number speed = m_player.mMovements[static_cast<size_t>(profile)].mAttr.m_playSpeed;
    // The feet slow down while the body turns: a play speed of 1.2 becomes 0.6.
    return m_isTurning ? speed * Number::half : speed;
}

void PlayerState_Run::Update(Number fDeltaTime) {
    if (m_player.m_toSkillInstance && !m_stateMachine.IsInParallelState()) {
        _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
        return;
    }
    // m_speedChanged tells that the last update scaled the clip for a buff. The normal speed is
    // restored first, and if the buff still applies, the clip is scaled again further down.
    if (IsTurning() != m_isTurning || m_speedChanged) {
        m_speedChanged = false;
        m_isTurning = IsTurning();
        m_player.animMgr->SetSpeed(m_curAction, GetPlaySpeed());
    }
    if (m_player.m_dir() == -1) {
        // Without input the player normally stands. But if he still has to turn by a quarter
        // circle or more, he stays in this state until he has come round. Either way, this update
        // calls no Move.
        const bool isTurningBack = m_player.m_enableMovement &&
                                   Vector3::Angle(m_player.lastOpDir(), m_player.forward()) >= IM::Math::QTR_CIRCLE;
        if (!isTurningBack) m_stateMachine.SetParallalState(State::eStand);
        return;
    }
    if (m_player.m_moveType == eMT_Defense) {
        m_stateMachine.SetState(State::eDefense);
        return;
    }
    if (m_player.m_moveType == eMT_Rush) {
        if (m_player.m_stamina->m_curStamina >= m_player.m_skillSystem->m_startRushStamina) {
            m_stateMachine.SetState(State::eRush);
            return;
        }
        // Without enough stamina for a rush, he goes on running below.
        m_player.Notify(&IPlayerListener::OnInsufficientStamina);
    }
    if (_GetRunAction() != m_type) {
        m_type = _GetRunAction();
        // Enters running again so that OnEnter picks the clip for the new kind of run. It stays a
        // parallel state, so an action beside it isn't replaced.
        m_stateMachine.SetParallalState(State::eRun, true);
        return;
    }
    _SwitchBall(fDeltaTime);

    const Vector3 direction = m_player.moveDirection;
    const Number base = m_player.m_moveHelper->movingSpeed();
    SkillBuffSystem& buffs = *m_player.m_buffSystem;
    // The order matters: the slowing buff works on the base speed, and the ball owner's bonus on
    // the slowed value. The intermediate result stays a PrecNumber and is converted once, at the
    // end.
    const IM::PrecNumber slowed =
        buffs.ApplyTalentFeedBackBUff(BuffName::FeedBack_ReducePlayerSpeed, SkillSpecParam::eRunSpeed, base);
    m_fRunSpeed =
        static_cast<Number>(buffs.ApplyTalentBuff(BuffName::AddBallOwnerSpeed, SkillSpecParam::eRunSpeed, slowed));
    if (m_fRunSpeed != base) {
        m_speedChanged = true;
        // Keeps the steps in line with the ground covered. With a base of 4 and a real speed of 3,
        // the clip plays at 0.75 of its normal speed.
        m_player.animMgr->SetSpeed(m_curAction, GetPlaySpeed() * (m_fRunSpeed / base));
    }
    m_player.Move(fDeltaTime, direction * m_fRunSpeed);
}

// Switches the dribble to the hand that is away from the basket.
void PlayerState_Run::_SwitchBall(Number fDeltaTime) {
    if (!m_player.m_bWithBall()) return;
    if (m_bSwitchBall) {
        // The hand was already changed when the switch began, so this selects the running clip
        // that follows the switch.
        const bool isLeft = m_player.m_eHandWithBall == PlayerHandWithBall::eLeft;
        if (m_switchTime <= _GetActionDoneTime(m_switchBallAnim, clipOf(isLeft ? B_TYPE_1 : B_TYPE_2))) {
            m_switchTime += fDeltaTime;
            return;
        }
        m_switchTime = Number::zero;
        m_bSwitchBall = false;
        // The switch is over. Entering running again picks the clip for the new hand.
        m_stateMachine.SetParallalState(State::eRun, true);
        return;
    }
    const Vector3 fromBasket = (m_player.position() - m_basket->m_vShootTarget()).normalized();
    // The sign tells on which side the basket lies. With fromBasket at (0, 0, -1) and forward at
    // (1, 0, 0), `side` is -1 and the ball belongs in the right hand. The rim's height doesn't
    // affect the sign, and at exactly 0 the ball stays where it is.
    const Number side = Vector3::Cross(fromBasket, m_player.forward()).y;
    if (side < Number::zero && m_player.m_eHandWithBall == PlayerHandWithBall::eLeft) {
        m_player.m_eHandWithBall = PlayerHandWithBall::eRight;
        m_switchBallAnim = clipOf(B_TYPE_3);
    } else if (side > Number::zero && m_player.m_eHandWithBall == PlayerHandWithBall::eRight) {
        m_player.m_eHandWithBall = PlayerHandWithBall::eLeft;
        m_switchBallAnim = clipOf(B_TYPE_4);
    } else {
        return;
    }
    m_bSwitchBall = true;
    // The switch clip goes to the listeners and not to animMgr, so the running clip continues
    // until the switch is over.
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eRunSwitchHand, m_switchBallAnim.text());
}

PlayerState_Rush::PlayerState_Rush(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eRush) {
    m_mapAnimType = {{N_TYPE_1, Name("rush")}, {B_TYPE_1, Name("rushWithBallL")}, {B_TYPE_2, Name("rushWithBallR")}};
    for (const Command cmd : MOVE_SET) AddValidStateTrasition(cmd);
}

// Looked up anew on each call, so the speed follows at once if the player gains or loses the ball
// during the rush. The turning speed is the exception: OnEnter stores it.
const PlayerMovement::MoveAttribute& PlayerState_Rush::Movement() const {
    const auto profile =
        m_player.m_bWithBall() ? PlayerMovement::Type::eRushWithBall : PlayerMovement::Type::eRushWithoutBall;
    return m_player.mMovements[static_cast<size_t>(profile)].mAttr;
}

void PlayerState_Rush::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_turningSpeed = Movement().m_TurningSpeed;
    if (!IsOnFloor(m_player)) SnapToFloor(m_player);
    switch (m_player.m_eHandWithBall) {
        case PlayerHandWithBall::eLeft:
            m_animType = B_TYPE_1;
            break;
        case PlayerHandWithBall::eRight:
            m_animType = B_TYPE_2;
            break;
        default:
            m_animType = N_TYPE_1;
            break;
    }
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, Movement().m_playSpeed, false);
    m_player.m_bMovedWithBall = true;
    m_player.m_bOnGround = true;
    // The result isn't checked. Standing and running make sure of this amount before they request
    // a rush, and other callers should do the same.
    m_player.m_stamina->ConsumeStamina(m_player.m_skillSystem->m_startRushStamina);
    m_player.m_moveType = eMT_Rush;
}

void PlayerState_Rush::Update(Number fDeltaTime) {
    // A pending skill comes first, so an update that handles one costs no rush stamina.
    if (m_player.m_toSkillInstance) {
        _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
        return;
    }
    // The price is per second: at 10 per second, an update of 0.05 costs 0.5. It is charged before
    // the other checks, so the update in which the player stops or slows down is paid for too.
    if (!m_player.m_stamina->ConsumeStamina(m_player.m_skillSystem->m_rushStamina * fDeltaTime)) {
        m_player.Notify(&IPlayerListener::OnInsufficientStamina);
        m_stateMachine.SetState(State::eRun);
    } else if (m_player.moveDirection == Vector3::zero) {
        m_stateMachine.SetState(State::eStand);
    } else if (m_player.m_moveType == eMT_Defense) {
        m_stateMachine.SetState(State::eDefense);
    } else if (m_player.m_moveType == eMT_Run) {
        m_stateMachine.SetState(State::eRun);
    } else {
        // Normalized so that the length of the input doesn't change the speed. The direction can't
        // be zero here, because that case has led to standing above.
        const Vector3 direction = m_player.moveDirection.normalized();
        m_player.MoveTowards(direction, m_turningSpeed, fDeltaTime, direction * Movement().m_curSpeed);
    }
}

}  // namespace hc
