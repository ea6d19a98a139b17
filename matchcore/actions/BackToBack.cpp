/*
 * Runs the duel between an attacker with his back to the basket and the defender behind him, as a
 * chain of states. PlayerState_BackToBack waits, PlayerState_BackToBackForward backs in, and on
 * contact PlayerState_BackCompete begins, while the defender enters PlayerState_BackBlock or
 * PlayerState_BackDown. Both sides read the winner from m_backToBackWinnerIndex, so it must be
 * written before the defender's state is entered. During the contest each side checks the other's
 * state, and leaves when the other has left. PlayerState_BackToStand turns the attacker round
 * again, and may lead to PlayerState_BackTurnRun, which can beat the defender.
 */
#include "matchcore/actions/BackToBack.h"

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/ReactionStates.h"
#include "matchcore/players/Stamina.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/MatchUtils.h"
#include "matchcore/terms/TalentType.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;
using IM::Quaternion;
using IM::Vector3;
using enum core::AnimType;

namespace {

constexpr Number DEG45 = Number::FromInt(45);
constexpr Number DEG135 = Number::FromInt(135);
constexpr Number AT_RIM = Number::half;  // metres from the basket; the attacker backs in no closer

// Sets the clip type for the hand that holds the ball. Without a ball the type stays as it is.
void ChooseByHand(core::AnimType& type, const Player& player, core::AnimType left, core::AnimType right) {
    if (player.m_eHandWithBall == PlayerHandWithBall::eLeft) type = left;
    if (player.m_eHandWithBall == PlayerHandWithBall::eRight) type = right;
}

// Returns nullptr if the clip has no attributes or no such key frame. The callers then leave the
// player's facing alone.
const KeyFrame_RotateToAngle* RotationKeyFrameOf(const PlayerState& state) {
    const AnimAttr* clip = state.m_player.m_animAttributes.GetAnimAttrById(state.m_eState, state.m_curAction);
    return clip ? clip->Get<KeyFrame_RotateToAngle>() : nullptr;
}

// The key frame's angle counts from the direction to the basket, not from the player's present
// facing: 0 faces the basket, and 180 turns his back to it.
Vector3 TurnedFromBasket(const Player& player, const KeyFrame_RotateToAngle& turn) {
    return Quaternion::AngleAxis(turn.angle, Vector3::up) * player.dirToBasket;
}

// Turns the player smoothly, so that he reaches the angle of the clip's key frame when the clip gets there.
void TurnSmoothly(PlayerState& state, const KeyFrame_RotateToAngle& turn) {
    const Player& player = state.m_player;
    const Number angle = Vector3::AngleRad(player.forward(), TurnedFromBasket(player, turn));
    state.m_rotateTo = PlayerState::RotateTo::eBasket;
    state.m_rotateType = PlayerState::RotateType::eSmooth;
    state.m_relAngle = turn.angle;
    // If 1.5 radians remain and the key frame comes after 0.5 s, the speed is 3 radians per
    // second. A player who already faces the right way gets speed 0.
    state.m_turningSpeed = angle / turn.TimeAt(player.animMgr->GetFrameRate(state.m_curAction));
}

// For the states that start their clip with Play() instead of a cross-fade, which leaves no time
// for a gradual turn.
void FaceAtOnce(PlayerState& state) {
    if (const auto* turn = RotationKeyFrameOf(state))
        state.m_player.set_forward(TurnedFromBasket(state.m_player, *turn));
}

// Returns whether the defender stands close behind the attacker, on the basket's side. `slack` is added to the largest
// distance.
bool IsInContact(const Player& attacker, const Player& defender, const Vector3& toBasket, Number slack = {}) {
    // PlayerState_BackCompete passes a slack of half a metre, while the contest begins without
    // slack. So a defender who drifts slightly past the radius doesn't end a contest that has just
    // begun.
    return Vector3::Angle(toBasket, attacker.GetDirToOther(&defender)) <= CoreConst::BACK_TO_BACK_FAN_ANGLE &&
           attacker.GetDistToOther(&defender) <= CoreConst::BACK_TO_BACK_FAN_RADIUS + slack;
}

// `direction` should have length 1, or it would change the speed. The speed comes from the
// player's own movement table, so attacker and defender may move at different speeds.
Vector3 PushSpeed(const Player& player, const Vector3& direction) {
    return direction * player.mMovements[static_cast<size_t>(PlayerMovement::Type::eBackToBackRun)].mAttr.m_initSpeed;
}

// Enables the attacker's talent for knocking down defenders, and returns whether it succeeds. Draws one random number.
bool KnocksDown(Player& attacker) {
    // The talent must be enabled before ApplyTalent() asks for its rate. If the rate stays at the
    // base value of zero, no draw can be below it, and the defender keeps his feet.
    attacker.EnableTalent(TalentType::BackDown);
    const PrecNumber rate = attacker.ApplyTalent(SkillSpecParam::eBack_down_rate, PrecNumber::zero);
    // Drawn even if the rate is zero, so that the number of draws doesn't depend on the attacker's
    // talents.
    const PrecNumber drawn = attacker.match->m_random->precValue();
    return drawn < rate;
}

// The attacker must be stored before SetState(), because PlayerState_BackBlock::OnEnter reads his
// hand, position and direction at once. Also restarts the block of a defender who is already in
// it, when the winner changes.
void BeginBackBlock(Player& defender, Player& attacker) {
    auto* block = defender.m_StateMachine->GetState<PlayerState_BackBlock>(PlayerStateType::eBackBlock);
    block->m_competor = &attacker;
    defender.m_StateMachine->SetState(block, true);
}

}  // namespace

// -------------------------------------------------------------------------------- standing with his back to the basket

PlayerState_BackToBack::PlayerState_BackToBack(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::eBackToBack) {
    m_bPersistent = true;
    AddValidStateTrasition(Command::BackToBack);
    AddValidStateTrasition(Command::Shoot);
}

void PlayerState_BackToBack::OnEnter(PlayerState* lastState) {
    m_bKeepState = false;
    if (!EnterSkill(lastState)) return;
    m_player.m_bMovedWithBall = true;
    m_player.m_stamina->m_bEnableRecover = false;
    m_bMoveForward = false;
    // Kept from the moment of entry. Update compares the player's input with this direction, even
    // if his direction to the basket changes later.
    m_dirPlayerToBasket = m_player.dirToBasket;
    if (const auto* turn = RotationKeyFrameOf(*this)) TurnSmoothly(*this, *turn);
    m_player.animMgr->CrossFade(m_curAction, false);
}

void PlayerState_BackToBack::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    // Without this check, the code below could replace the new state at once.
    if (m_stateMachine.m_curState() != this) return;  // another skill has begun, such as a shot
    // Uses the flag from the previous update, because it is set again only further down. So a
    // player without a pending skill stays for as long as he keeps pushing away from the basket.
    if (!m_player.m_toSkillInstance && !m_bKeepState) {
        m_stateMachine.SetState(State::eBackToStand);
        return;
    }
    if (m_player.moveDirection == Vector3::zero) {
        m_bKeepState = false;
        return;
    }
    const Number angle = Vector3::Angle(m_dirPlayerToBasket, m_player.moveDirection);
    // Pushing at 150 degrees from the basket holds the stance, 90 degrees only clears the flag,
    // and 30 degrees starts backing in.
    m_bKeepState = angle > DEG135;
    // The distance matters as well: PlayerState_BackToBackForward returns here when nearer than
    // AT_RIM, so without this test the two states would alternate at the rim.
    if (angle < DEG45 && MatchUtils::HorizonalDistance(m_player.position(), m_basket->m_vShootTarget()) > AT_RIM) {
        m_stateMachine.SetState(State::eBackToBackForward, true);
    }
}

// Lets stamina recover again. If the attacker goes on to back in, the OnEnter of that state stops
// the recovery once more.
void PlayerState_BackToBack::OnExit() {
    PlayerState_Skill::OnExit();
    m_player.m_stamina->m_bEnableRecover = true;
}

// ---------------------------------------------------------------------------------------------------------- backing in

PlayerState_BackToBackForward::PlayerState_BackToBackForward(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBackToBackForward) {
    m_animType = B_TYPE_0;
    m_mapAnimType = {{B_TYPE_0, Name("clutchRunL")}, {B_TYPE_1, Name("clutchRunR")}};
    AddValidStateTrasition(Command::BackToBack);
}

void PlayerState_BackToBackForward::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_bMoveForward = false;
    ChooseByHand(m_animType, m_player, B_TYPE_0, B_TYPE_1);
    m_curAction = clipOf(m_animType);
    m_dirPlayerToBasket = m_player.dirToBasket;
    if (const auto* turn = RotationKeyFrameOf(*this)) TurnSmoothly(*this, *turn);
    m_player.animMgr->CrossFade(m_curAction, false);
    m_player.m_stamina->m_bEnableRecover = false;
}

void PlayerState_BackToBackForward::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    // Without a pending skill he goes straight to standing, not through the turning clip that
    // PlayerState_BackToBack uses.
    if (!m_player.m_toSkillInstance) {
        m_stateMachine.SetState(State::eStand);
        return;
    }
    // Mirrors the test that led here, but a direction of exactly 45 degrees keeps him moving
    // although it wouldn't have started him.
    if (m_player.moveDirection == Vector3::zero ||
        Vector3::Angle(m_dirPlayerToBasket, m_player.moveDirection) > DEG45 ||
        MatchUtils::HorizonalDistance(m_player.position(), m_basket->m_vShootTarget()) < AT_RIM) {
        m_stateMachine.SetState(State::eBackToBack, true);
        return;
    }
    Player* defender = m_player.m_defenseTarget;
    // When MeetDefender() returns true, the attacker is already in the contest, so this state must
    // not move him any more. When it returns false, for instance because the defender is in some
    // other state, he backs in as if nobody were there.
    if (defender && IsInContact(m_player, *defender, m_dirPlayerToBasket) && MeetDefender(*defender)) return;
    m_player.Move(fDeltaTime, PushSpeed(m_player, m_dirPlayerToBasket));
}

// Begins the contest and returns true if the defender stands, runs or defends. A defender who rushes is only knocked
// back.
bool PlayerState_BackToBackForward::MeetDefender(Player& defender) {
    const PlayerStateType state = defender.m_StateMachine->curStateType();
    if (state == State::eRush) {
        Debug::LogFormat("Defender state: {0}", state);
        defender.m_StateMachine->SetState(State::eKnocked, true);
        return false;
    }
    if (state != State::eStand && state != State::eRun && state != State::eDefense) return false;
    // Must come before the index is read: PlayerState_BackCompete::OnEnter settles a new contest
    // and writes the winner there.
    m_stateMachine.SetState(State::eBackCompete, true);
    const bool isWinner = m_match.m_context.m_backToBackWinnerIndex == m_player.index;
    // The knockdown is drawn only if the attacker has won. A defender who wins, or who loses but
    // keeps his feet, goes on to block.
    if (isWinner && KnocksDown(m_player)) {
        defender.m_StateMachine->SetState(State::eBackDown);
    } else {
        BeginBackBlock(defender, m_player);
    }
    return true;
}

void PlayerState_BackToBackForward::OnExit() {
    PlayerState::OnExit();
    m_player.m_stamina->m_bEnableRecover = true;
}

// --------------------------------------------------------------------------------------------------------- the contest

PlayerState_BackCompete::PlayerState_BackCompete(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBackCompete) {
    m_mapAnimType = {{B_TYPE_0, Name("clutchAdvanceL")}, {B_TYPE_1, Name("clutchAdvanceR")}};
    AddValidStateTrasition(Command::BackToBack);
    AddValidStateTrasition(Command::Shoot);
}

// Only draws and reports the result. Storing the winner is left to the callers, because OnEnter
// and _CalcCompete treat a change of winner differently.
bool PlayerState_BackCompete::_Competing(const Player& defender) const {
    const Number own = AttrOf(m_player, AttrSymbol::strength);
    const Number his = AttrOf(defender, AttrSymbol::strength);
    const Number rate = m_match.tables->hedge.backToBack.Calc(own, his);
    const Number drawn = m_match.m_random->value();
    Debug::LogFormat("MyStrength:{0} Defender strength:{1} Random:{2} Back to back win rate:{3} ", own, his, drawn,
                     rate);
    return drawn < rate;
}

void PlayerState_BackCompete::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_bKeepState = false;
    m_dirPlayerToBasket = m_player.dirToBasket;
    const Player* defender = m_player.m_defenseTarget;
    // A reference, so the assignment below writes straight into the match context, where the
    // defender's state looks for the winner.
    int32_t& winner = m_match.m_context.m_backToBackWinnerIndex;
    // Step 1 means a new contest. When _CalcCompete enters this state again, the step is already 2
    // or more, so the winner it has just stored stands and no second number is drawn.
    if (curAnimStep == 1) {
        if (defender) winner = _Competing(*defender) ? m_player.index : defender->index;
        m_animType = m_player.m_eHandWithBall == PlayerHandWithBall::eLeft ? B_TYPE_0 : B_TYPE_1;
    }
    isCompeteWin = winner == m_player.index;
    Debug::LogFormat("BackCompete win: {0} m_backToBackWinnerId: {1} my index:{2} oppo dist:{3}", isCompeteWin, winner,
                     m_player.index, defender ? m_player.GetDistToOther(defender) : Number::zero);
    m_curAction = clipOf(m_animType);
    FaceAtOnce(*this);
    m_player.animMgr->Play(m_curAction, false);
    m_player.m_stamina->m_bEnableRecover = false;
}

// Leaves this state, and makes sure that the next contact begins a new contest.
void PlayerState_BackCompete::End(PlayerStateType next, bool isForced) {
    curAnimStep = 1;
    m_stateMachine.SetState(next, isForced);
}

void PlayerState_BackCompete::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    SkillInstance* pending = m_player.m_toSkillInstance;
    // Another command, such as a shot, ends the contest. The step is reset here because this way
    // out doesn't go through End().
    if (pending && pending->skill->command() != Command::BackToBack) {
        curAnimStep = 1;
        _UpdatePassiveStateTransaction(pending);
        return;
    }
    // A losing attacker holds his ground. A winning one advances, while PlayerState_BackBlock
    // moves the losing defender in its own update.
    if (isCompeteWin) m_player.Move(fDeltaTime, PushSpeed(m_player, m_dirPlayerToBasket));
    Player* defender = m_player.m_defenseTarget;
    // A defender who was knocked down is no longer in eBackBlock, so this test also sends the
    // attacker back to backing in.
    if (defender && (!defender->m_StateMachine->IsIn(State::eBackBlock) ||
                     !IsInContact(m_player, *defender, m_dirPlayerToBasket, Number::half))) {
        m_stateMachine.SetState(State::eBackToBackForward);
        return;
    }
    // Draws again each time the clip has run through once more. At step 1, a normalized time of
    // 1.02 raises the step to 2 and starts a new draw; the next one waits until the time exceeds
    // 2.
    if (m_player.animMgr->GetPlayInfo(m_curAction).normalizedTime() > Number::FromInt(curAnimStep)) {
        ++curAnimStep;
        _CalcCompete(defender);
        return;
    }
    // Pushing away from the basket holds the contest without a pending skill. The flag outlasts
    // the push: _CalcCompete clears it after a later draw, if the winner is the same and the
    // player gives no direction.
    if (m_player.moveDirection != Vector3::zero &&
        Vector3::Angle(m_dirPlayerToBasket, m_player.moveDirection) > DEG135) {
        m_bKeepState = true;
    }
    if (!pending && !m_bKeepState) {
        End(State::eBackToStand, false);
    } else if (MatchUtils::HorizonalDistance(m_player.position(), m_basket->m_vShootTarget()) < AT_RIM) {
        End(State::eBackToBack, true);
    }
}

// Settles one more round. The knockdown is drawn after the contest, and only if the attacker wins,
// so the order of draws is fixed.
void PlayerState_BackCompete::_CalcCompete(Player* defender) {
    if (!defender) return;
    const bool isWinner = _Competing(*defender);
    if (isWinner && KnocksDown(m_player)) defender->m_StateMachine->SetState(State::eBackDown);
    // If the same side wins again, both players stay in their states and their clips run on.
    if (isWinner == isCompeteWin) {
        if (m_player.moveDirection == Vector3::zero) m_bKeepState = false;
        return;
    }
    isCompeteWin = isWinner;
    // Written before either state is entered again, since both take their role from it in OnEnter.
    // If the attacker had been winning and now loses, he stops, and the defender is no longer
    // pushed back.
    m_match.m_context.m_backToBackWinnerIndex = isWinner ? m_player.index : defender->index;
    m_stateMachine.SetState(this, true);
    // A defender who has just been knocked down must not be pulled back into the block.
    if (!defender->m_StateMachine->IsIn(State::eBackDown)) BeginBackBlock(*defender, m_player);
}

// -------------------------------------------------------------------------------------------------------- the defender

PlayerState_BackBlock::PlayerState_BackBlock(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBackBlock) {
    m_animType = N_TYPE_0;
    m_mapAnimType = {{N_TYPE_0, Name("clutchBlockL")}, {N_TYPE_1, Name("clutchBlockR")}};
}

void PlayerState_BackBlock::OnEnter(PlayerState* lastState) {
    constexpr Number kOff = Number::Parts(0, 100);  // puts the defender slightly to one side of the attacker
    PlayerState::OnEnter(lastState);
    // Follows the attacker's hand, not the defender's, because it is the attacker who holds the
    // ball.
    ChooseByHand(m_animType, *m_competor, N_TYPE_0, N_TYPE_1);
    m_curAction = clipOf(m_animType);
    // Comes before the move below, which may put the two bodies very close together. OnExit
    // switches the collisions on again.
    m_match.playerMgr->IsolateCollision(&m_player, true);
    const Vector3& toBasket = m_competor->dirToBasket;
    dirAttackerToBasket = {toBasket.x - kOff, Number::zero, toBasket.z - kOff};
    // Changes the defender's side, not his distance: if he was 0.8 m from the attacker, he still
    // is, but now on the line to the basket.
    m_player.set_position(m_competor->position() + dirAttackerToBasket * m_competor->GetDistToOther(&m_player));
    const int32_t winner = m_match.m_context.m_backToBackWinnerIndex;
    isCompeteWin = winner == m_player.index;
    Debug::LogFormat("BackBlock: {0} m_match.m_context.m_backToBackWinnerId: {1} roomPosId:{2}", isCompeteWin, winner,
                     m_player.index);
    // He stands between the attacker and the basket, so the reverse of that line faces him towards
    // the attacker.
    m_player.set_forward(-dirAttackerToBasket);
    m_player.animMgr->Play(m_curAction, false);
}

void PlayerState_BackBlock::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    // The loser is pushed along the direction fixed at entry, moving backwards while he faces the
    // attacker.
    if (!isCompeteWin) m_player.Move(fDeltaTime, PushSpeed(m_player, dirAttackerToBasket));
    // The block has no end of its own: it lasts while the attacker is in the contest. When the
    // attacker only enters his state again, the defender stays.
    if (!m_competor->m_StateMachine->IsIn(State::eBackCompete)) m_stateMachine.SetState(State::eStand);
}

void PlayerState_BackBlock::OnExit() {
    PlayerState::OnExit();
    m_match.playerMgr->IsolateCollision(&m_player, false);
}

PlayerState_BackDown::PlayerState_BackDown(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBackDown) {
    m_mapAnimType = {{N_TYPE_0, Name("clutchdao")}};
}

void PlayerState_BackDown::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    const Player* attacker = m_player.m_defenseTarget;
    Debug::LogFormat("Enter BackDown, {0} oppo dist:{1}", m_player,
                     attacker ? m_player.GetDistToOther(attacker) : Number::zero);
    m_animType = N_TYPE_0;
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
}

// Unlike the block, a fall doesn't depend on the attacker's state: the defender gets up when the
// clip is over.
void PlayerState_BackDown::_OnActionDone() {
    m_stateMachine.SetState(State::eStand);
}

// ----------------------------------------------------------------------------------------------- turning to the basket

PlayerState_BackToStand::PlayerState_BackToStand(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBackToStand) {
    m_animType = B_TYPE_0;
    m_mapAnimType = {{B_TYPE_0, Name("backToStandL")}, {B_TYPE_1, Name("backToStandR")}};
}

void PlayerState_BackToStand::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    const Player* defender = m_player.m_defenseTarget;
    // Recorded now, because the defender leaves the block as soon as he sees that the attacker is
    // no longer in the contest. PlayerState_BackTurnRun needs the answer later.
    isCompeting = defender && defender->m_StateMachine->IsIn(State::eBackBlock);
    ChooseByHand(m_animType, m_player, B_TYPE_0, B_TYPE_1);
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
}

void PlayerState_BackToStand::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    // The run takes its full cost on entry, so a player who can't pay it just finishes turning.
    if (m_player.m_stamina->m_curStamina < PlayerState_BackTurnRun::STAMINA_COST ||
        m_player.moveDirection == Vector3::zero) {
        return;
    }
    const Number angle = Vector3::Angle(m_player.dirToBasket, m_player.moveDirection);
    // Only a sideways push starts the run: 90 degrees does, and so do exactly 45 and 135, but 30
    // or 170 lets the turning clip play on.
    if (DEG45 <= angle && angle <= DEG135) m_stateMachine.SetState(State::eBackTurnRun);
}

void PlayerState_BackToStand::_OnActionDone() {
    m_stateMachine.SetState(State::eStand);
}

// PlayerState_BackCompete stops the recovery of stamina and may lead here, so it is started again
// when the turn ends.
void PlayerState_BackToStand::OnExit() {
    PlayerState::OnExit();
    m_player.m_stamina->m_bEnableRecover = true;
}

PlayerState_BackTurnRun::PlayerState_BackTurnRun(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBackTurnRun) {
    m_animType = B_TYPE_0;
    m_mapAnimType = {{B_TYPE_0, Name("backTurnRunLL")},
                     {B_TYPE_1, Name("backTurnRunRL")},
                     {B_TYPE_2, Name("backTurnRunLR")},
                     {B_TYPE_3, Name("backTurnRunRR")}};
}

void PlayerState_BackTurnRun::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    eventHandled = false;
    m_beaten = nullptr;
    dirToBasket = m_player.dirToBasket;
    // With the basket at (0, 0, 1) and a push to (-1, 0, 0), y is -1, which counts as a left turn.
    isTurnLeft = Vector3::Cross(dirToBasket, m_player.moveDirection).y < Number::zero;
    // Turn and hand together pick one of four clips: a left turn with the ball in the right hand
    // gives B_TYPE_2, and a right turn with the ball in the left hand gives B_TYPE_1.
    ChooseByHand(m_animType, m_player, isTurnLeft ? B_TYPE_0 : B_TYPE_1, isTurnLeft ? B_TYPE_2 : B_TYPE_3);
    m_curAction = clipOf(m_animType);
    FaceAtOnce(*this);
    m_player.m_stamina->ConsumeStamina(STAMINA_COST);
    m_blendMode = false;
    m_player.animMgr->Play(m_curAction, true).rootMotion->Reset();
}

void PlayerState_BackTurnRun::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    Player* defender = m_player.m_defenseTarget;
    // At most one defender is beaten in a run, and only before the ball is grounded. He must be
    // moving, because a defender who stands still hasn't committed himself to a side.
    if (m_beaten || eventHandled || !defender || defender->moveDirection == Vector3::zero ||
        m_player.m_AOD->GetStateByPlayer(defender) == AOD::Zone::eInvalid) {
        return;
    }
    // The flag lives in the state object of the turn that came before, and keeps its value after
    // that state has ended.
    const auto* turnedOut = m_stateMachine.GetState<PlayerState_BackToStand>(State::eBackToStand);
    if (!turnedOut->isCompeting) return;
    // Judged from the side of a defender who faces the attacker, so equal flags mean opposite
    // ways. With the basket at (0, 0, 1), an attacker running to (-1, 0, 0) turns left; a defender
    // moving to (1, 0, 0) also gives y = -1, and is beaten.
    const bool leansLeft = Vector3::Cross(-dirToBasket, defender->moveDirection).y < Number::zero;
    if (leansLeft != isTurnLeft) return;
    m_beaten = defender;
    // Holds him in place until OnBallGrounded() sends him into his reaction and frees him.
    defender->m_enableMovement = false;
}

void PlayerState_BackTurnRun::OnBallGrounded() {
    // Set even if nobody was beaten: from now on Update picks no one, and OnExit doesn't repeat
    // this step.
    eventHandled = true;
    if (!m_beaten) return;
    auto* crossed = m_beaten->m_StateMachine->GetState<PlayerState_Crossed>(State::eCrossed);
    // Set before the state is entered, so that the reaction begins with the right side.
    crossed->left = !isTurnLeft;
    m_beaten->m_StateMachine->SetState(crossed);
    m_beaten->m_enableMovement = true;
}

void PlayerState_BackTurnRun::_OnActionDone() {
    m_stateMachine.SetState(State::eStand);
}

void PlayerState_BackTurnRun::OnExit() {
    // If the run is cut short before the ball is grounded, the beaten defender still has to react
    // here. Otherwise his movement would stay disabled.
    if (m_beaten && !eventHandled) OnBallGrounded();
    Debug::LogWarningFormat("ONExit:BackTrunRun:{0}", m_beaten != nullptr);
    m_player.set_m_dir(-1);
    PlayerState::OnExit();
    m_player.m_stamina->m_bEnableRecover = true;
}

}  // namespace hc
