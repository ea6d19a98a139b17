/*
 * Runs the contact between players who fight for position while nobody holds the ball. On each
 * update the boxout state looks for the nearest opponent, tries to spin past him, and otherwise
 * pushes him, depending on the state he is in. A push is carried out by switching the state of one
 * or both players, and the compete and knocked states return to boxing out or standing when their
 * clips end. Each player's knocked state object also stores the direction and kind of the push,
 * and the time of its last exit, which limits how soon he can be pushed again. The chances are
 * drawn from the match's own random generator, so the number and order of draws matter.
 */
#include "matchcore/actions/Boxout.h"

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/terms/AttrSymbol.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;
using enum core::AnimType;

namespace {

Number Cos45() {
    static const Number value = Math::Cos(Math::PI / Number::FromInt(4));
    return value;
}
// Parts(0, 750) is 0.75, so the angle is three quarters of pi, or 135 degrees, and the cosine is
// about -0.707.
Number Cos135() {
    static const Number value = Math::Cos(Math::PI * Number::Parts(0, 750));
    return value;
}

Number Strength(const Player& player) {
    return AttrOf(player, AttrSymbol::strength);
}

// Returns the team's player nearest to `player`; of equally near ones, the first by index.
Player* NearestOf(const Team& team, const Player& player) {
    const std::vector<Player*> sorted = team.GetSortedPlayersByDistance(&player, true);
    return sorted.empty() ? nullptr : sorted.front();
}

// Returns on which side of `me` the other player stands.
EDirection _CalcDir(const Player& me, const Player& other) {
    const Vector3& direction = me.GetDirToOther(&other);
    // For unit vectors this is a cosine: less than 45 degrees off counts as forward, more than 135
    // as back. The rest is split by the sign of the cross product. Facing (0,0,1) with the other
    // at (1,0,0), its y is 1, which means right.
    const Number along = Vector3::Dot(me.forward(), direction);
    if (along > Cos45()) return EDirection::eForward;
    if (along < Cos135()) return EDirection::eBack;
    return Vector3::Cross(me.forward(), direction).y < Number::zero ? EDirection::eLeft : EDirection::eRight;
}

// Turns the side on which a pusher stands into the direction in which his push sends the other. A
// pusher behind his opponent (eBack) drives him eForward.
EDirection _InverseDir(EDirection dir) {
    switch (dir) {
        case EDirection::eForward:
            return EDirection::eBack;
        case EDirection::eBack:
            return EDirection::eForward;
        case EDirection::eRight:
            return EDirection::eLeft;
        case EDirection::eLeft:
            return EDirection::eRight;
        default:
            Debug::LogErrorFormat("Invalid dir:{0}", dir);
            return EDirection::eNone;
    }
}

// The result is dereferenced at once, so each player who can take part in a push must have this
// state registered.
PlayerState_BoxoutKnocked& KnockedStateOf(const Player& player) {
    return *player.m_StateMachine->GetState<PlayerState_BoxoutKnocked>(PlayerStateType::eBoxoutKnocked);
}

void Knock(Player& player, EDirection dir, bool isPush) {
    PlayerState_BoxoutKnocked& state = KnockedStateOf(player);
    // Both fields are written before SetState(), because OnEnter() picks the clip from them.
    state.m_dir = dir;
    state.m_bPush = isPush;
    player.m_StateMachine->SetState(&state);
}

// After a push, boxes out again if the command is still held; otherwise the player stands.
void GoOn(PlayerStateMachine& states) {
    const SkillInstance* pending = states.m_owner.m_toSkillInstance;
    const bool isBoxout = pending && pending->skill->command() == Command::Boxout;
    states.SetState(isBoxout ? PlayerStateType::eBoxout : PlayerStateType::eStand);
}

}  // namespace

PlayerState_Boxout::PlayerState_Boxout(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::eBoxout) {
    m_mapAnimType = {{N_TYPE_0, Name("boxoutStand")},
                     {N_TYPE_1, Name("boxoutL")},
                     {N_TYPE_2, Name("boxoutR")},
                     {N_TYPE_3, Name("boxoutB")},
                     {N_TYPE_4, Name("boxoutF")}};
    AddValidStateTrasition(Command::Shoot);
    AddValidStateTrasition(Command::BoxoutTurnRound);
}

bool PlayerState_Boxout::IsNewSkill(PlayerState* lastState) const {
    // These are the two states from which GoOn() resumes a boxout. Coming from elsewhere, or from
    // no state at all, counts as a new use of the skill.
    return !lastState || (lastState->m_eState != State::eBoxoutCompete && lastState->m_eState != State::eBoxoutKnocked);
}

void PlayerState_Boxout::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    m_animType = _GetBoxoutAction();
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, false);
    m_rotateTo = RotateTo::eBasket;
    m_rotateType = RotateType::eSmooth;
    m_bMoveForward = false;
    constexpr Number kFrames = Number::FromInt(3);
    // The speed is chosen so that the turn to the basket takes three clip frames, however large
    // the angle is. For a quarter turn (1.571 radians) at 30 frames per second, that is 1.571 /
    // 0.1, or about 15.7 radians per second.
    m_turningSpeed = Vector3::AngleRad(m_player.forward(), m_player.dirToBasket) /
                     (kFrames / m_player.animMgr->GetFrameRate(m_curAction));
    // Update() leaves this state as soon as the move type is a different one, so it has to be set
    // on entry.
    m_player.m_moveType = core::MoveType::eMT_Boxout;
    m_fMoveSpeed = m_player.mMovements[0].mAttr.m_playSpeed;
}

core::AnimType PlayerState_Boxout::_GetBoxoutAction() const {
    const Vector3& way = m_player.moveDirection;
    // A player who isn't moving has no direction to measure, so this case comes before the angle.
    if (way == Vector3::zero) return N_TYPE_0;
    const Number angle = Vector3::Angle(m_player.forward(), way);
    if (angle <= Number::FromInt(45) || angle >= Math::HALF_CIRCLE) return N_TYPE_4;
    if (angle > Math::QTR_CIRCLE) return N_TYPE_3;
    // Angle() doesn't tell left from right, so the cross product does. Its operands are in the
    // opposite order to those in _CalcDir(), so here a positive y means left.
    return Vector3::Cross(way, m_player.forward()).y > Number::zero ? N_TYPE_1 : N_TYPE_2;
}

void PlayerState_Boxout::Update(Number fDeltaTime) {
    constexpr Number kContact = Number::Parts(0, 800);
    PlayerState_Skill::Update(fDeltaTime);
    // The base update may already have switched to another state. Going on would move and push on
    // behalf of a state that has ended.
    if (m_stateMachine.m_curState() != this) return;
    const UBasketball* ball = m_match.mCurScene->mBall();
    if (m_player.m_moveType != core::MoveType::eMT_Boxout || (ball && ball->m_owner())) {
        m_stateMachine.SetState(State::eStand);
        return;
    }
    const core::AnimType type = _GetBoxoutAction();
    // Fading only when the type changes lets the running clip play on instead of restarting it on
    // each update.
    if (type != m_animType) {
        m_animType = type;
        m_curAction = clipOf(type);
        m_player.animMgr->CrossFade(m_curAction, false);
    }
    // Facing and walking are separate: he keeps turning to the basket while his velocity follows
    // moveDirection. That is why the clip depends on the angle between the two.
    m_player.MoveTowards(m_player.dirToBasket, m_turningSpeed, fDeltaTime, m_player.moveDirection * m_fMoveSpeed);

    Player* oppo = m_player.m_defenseTarget ? NearestOf(*m_player.m_defenseTarget->m_team, m_player) : nullptr;
    // TurnRound() must stay last in this condition. It can draw random numbers and change the
    // state, so it may run only for an opponent without the ball who is within 0.8 of the player.
    if (!oppo || oppo->m_bWithBall() || m_player.GetDistToOther(oppo) > kContact || TurnRound(*oppo)) return;
    // In other states, such as being knocked already, the opponent is left alone.
    switch (oppo->m_StateMachine->curStateType()) {
        case State::eStand:
        case State::eRun:
            PushBystander(*oppo);
            break;
        case State::eBoxout:
            PushRival(*oppo);
            break;
        default:
            break;
    }
}

bool PlayerState_Boxout::TurnRound(Player& oppo) {
    // The chance is rolled before the skill is looked up, so random numbers are used even if no
    // valid skill is found and the player goes on to push.
    if (!BoxoutTurnRoundHelper::MatchConditon(m_player, oppo)) return false;
    SkillInstance* skill = m_player.m_skillSystem->GetValidSkillInMatch(Command::BoxoutTurnRound, EDirection::eNone);
    if (!skill) return false;
    m_player.m_toSkillInstance = skill;
    m_stateMachine.SetState(State::eBoxoutTrunRound);
    return true;
}

// Pushes an opponent who isn't boxing out himself. One of the two must walk into the other.
void PlayerState_Boxout::PushBystander(Player& oppo) {
    if (!KnockedStateOf(oppo).IsCoolDown()) return;
    const Vector3& toOppo = m_player.GetDirToOther(&oppo);
    // Walking into the other means moving within 45 degrees of the line to him. A player who
    // stands still has a zero moveDirection, which gives 0 and doesn't count.
    if (Vector3::Dot(-toOppo, oppo.moveDirection) < Cos45() && Vector3::Dot(toOppo, m_player.moveDirection) < Cos45()) {
        return;
    }
    const EDirection side = _CalcDir(m_player, oppo);
    if (side == EDirection::eLeft || side == EDirection::eRight) return;
    // A fall takes the place of the stagger, so Knock() runs only if _CalcFallDown() did nothing.
    // The direction is worked out from the opponent's own facing, since his state reads it that
    // way.
    if (!_CalcFallDown(oppo)) Knock(oppo, _InverseDir(_CalcDir(oppo, m_player)), false);
    // The pushing clip is only for an opponent in front. After pushing one behind him, the player
    // simply goes on boxing out.
    if (side == EDirection::eForward) m_stateMachine.SetState(State::eBoxoutCompete);
}

// Decides by strength who pushes whom, if the opponent also boxes out and stands behind this player.
void PlayerState_Boxout::PushRival(Player& oppo) {
    // A rival who faces this player's back finds him in front, not behind, so the rival's own call
    // stops here and the pair is decided by one roll.
    if (Vector3::Dot(-m_player.forward(), m_player.GetDirToOther(&oppo)) <= Cos45() ||
        !KnockedStateOf(m_player).IsCoolDown() || !KnockedStateOf(oppo).IsCoolDown()) {
        return;
    }
    const Number rate = m_match.tables->hedge.boxout.Calc(Strength(m_player), Strength(oppo));
    Debug::LogFormat("Boxout rate, {0} {1} {2} {3} {4}", m_player, oppo, Strength(m_player), Strength(oppo), rate);
    const Number drawn = m_match.m_random->value();
    // With a rate of 0.6, a draw of 0.59 wins and a draw of 0.6 loses. The winner in front stays
    // in his boxout state, while the rival falls or is knocked back.
    if (drawn < rate) {
        if (!_CalcFallDown(oppo)) Knock(oppo, EDirection::eBack, true);
    } else {
        // The loser is driven forward, away from the rival behind him, and the rival plays the
        // pushing clip.
        Knock(m_player, EDirection::eForward, true);
        oppo.m_StateMachine->SetState(State::eBoxoutCompete);
    }
}

// Knocks down an opponent who stands behind the player, and returns whether it did so. The player needs the talent for
// it, and a random number decides.
bool PlayerState_Boxout::_CalcFallDown(Player& oppo) {
    if (!m_player.m_buffSystem->ApplyTalentBuff(BuffName::BoxoutFallDown) ||
        Vector3::Angle(m_player.GetDirToOther(&oppo), m_player.forward()) < Number::FromInt(135)) {
        return false;
    }
    const Number rate = m_match.tables->hedge.boxoutFalldown.Calc(Strength(m_player), Strength(oppo));
    const Number drawn = m_match.m_random->value();
    Debug::LogFormat("boxoutFall rate:{0},randomValue:{1}", rate, drawn);
    if (drawn >= rate) return false;
    oppo.m_StateMachine->SetState(State::eBackDown);
    return true;
}

PlayerState_BoxoutCompete::PlayerState_BoxoutCompete(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBoxoutCompete) {
    m_mapAnimType = {{N_TYPE_0, Name("boxoutPushF")}};
    AddValidStateTrasition(Command::Boxout);
}

void PlayerState_BoxoutCompete::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_animType = N_TYPE_0;
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, true);
}

void PlayerState_BoxoutCompete::_OnActionDone() {
    GoOn(m_stateMachine);
}

PlayerState_BoxoutKnocked::PlayerState_BoxoutKnocked(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBoxoutKnocked) {
    m_mapAnimType = {{N_TYPE_0, Name("boxoutStagger")}, {N_TYPE_1, Name("boxoutStaggerBack")},
                     {N_TYPE_2, Name("boxoutPushL")},   {N_TYPE_3, Name("boxoutPushR")},
                     {N_TYPE_4, Name("boxoutFall")},    {N_TYPE_5, Name("boxoutFallBack")}};
    AddValidStateTrasition(Command::Boxout);
}

void PlayerState_BoxoutKnocked::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    // A push with m_bPush set has one clip for falling forward and shares another among the other
    // three directions, while a stagger has a clip for each. Knock(oppo, eBack, true) thus plays
    // N_TYPE_5, and eRight with false plays N_TYPE_3.
    switch (m_dir) {
        case EDirection::eForward:
            m_animType = m_bPush ? N_TYPE_4 : N_TYPE_0;
            break;
        case EDirection::eBack:
            m_animType = m_bPush ? N_TYPE_5 : N_TYPE_1;
            break;
        case EDirection::eRight:
            m_animType = m_bPush ? N_TYPE_5 : N_TYPE_3;
            break;
        case EDirection::eLeft:
            m_animType = m_bPush ? N_TYPE_5 : N_TYPE_2;
            break;
        default:
            break;
    }
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
}

// Returns true once the rest is over. With a deltaTime of 0.1, an exit at update 50 is stamped
// 5.0, so update 52 is too early and update 54 is late enough. While the state is still active,
// exitTime holds the end of the previous knock, so callers must also look at the player's current
// state.
bool PlayerState_BoxoutKnocked::IsCoolDown() const {
    constexpr Number kRest = Number::Parts(0, 300);
    return Number::FromInt(m_match.curGameUpdateID) * m_match.deltaTime - exitTime >= kRest;
}

void PlayerState_BoxoutKnocked::_OnActionDone() {
    GoOn(m_stateMachine);
}

void PlayerState_BoxoutKnocked::OnExit() {
    PlayerState::OnExit();
    // This must use the same clock as IsCoolDown(), the update count times deltaTime, or the
    // difference there has no meaning.
    exitTime = Number::FromInt(m_match.curGameUpdateID) * m_match.deltaTime;
}

PlayerState_BoxoutTurnRound::PlayerState_BoxoutTurnRound(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::eBoxoutTrunRound) {
    AddValidStateTrasition(Command::Rebound);
    AddValidStateTrasition(Command::ReboundingBall);
}

void PlayerState_BoxoutTurnRound::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    Debug::LogFormat("BoxoutTurnRound Action：{0}", m_curAction);
    m_player.animMgr->Play(m_curAction, true).rootMotion->Reset();
}

Name PlayerState_BoxoutTurnRound::_OnIntepretAction(Name lHandActionId, Name rHandActionId) const {
    const Player* rival = NearestOf(*m_player.rivalTeam(), m_player);
    // By the convention of _CalcDir(), a negative y puts the rival to the left of the line to the
    // basket, and then the right-hand clip is used. A rival on the other side, or none, gives the
    // left-hand clip.
    const bool isRight = rival && Vector3::Cross(m_player.dirToBasket, m_player.GetDirToOther(rival)).y < Number::zero;
    return isRight ? rHandActionId : lHandActionId;
}

bool BoxoutTurnRoundHelper::MatchConditon(const Player& player, const Player& oppo) {
    const SkillSystem::SkillList& skills = player.m_skillSystem->GetSkillList(Command::BoxoutTurnRound);
    // The list must be known to hold a skill here, because front() supplies the angle limits
    // below.
    if (skills.empty() || oppo.m_StateMachine->IsIn(PlayerStateType::eBoxoutTrunRound)) return false;
    const Number angle = Vector3::Angle(player.dirToBasket, player.GetDirToOther(&oppo));
    // Both limits are inclusive, and the angle is measured from the line to the basket, not from
    // where the player faces. Failing here returns before any random number is drawn.
    if (angle < player.GetSkillSpecValue(SkillSpecParam::eBoxoutTurnRound_minAngle, skills.front()) ||
        angle > player.GetSkillSpecValue(SkillSpecParam::eBoxoutTurnRound_maxAngle, skills.front())) {
        return false;
    }
    GameMatch& match = *player.match;
    const HedgingHelper& curve = match.tables->hedge.boxoutTurnRound;
    const Number own = Strength(player);
    const Number other = Strength(oppo);
    const Number rate = curve.Calc(own, other);
    // Only the trace entry depends on this test; the rate is used either way.
    if (other != Number::zero) {
        match.tracer->Log(TraceType::Hedging, own, other, rate, curve.resultDefault, curve.resultMin, curve.resultMax,
                          curve.factorMin, curve.factorMax);
    }
    match.m_random->value();
    const Number drawn = match.m_random->value();
    // A draw equal to the rate succeeds here, unlike in PushRival().
    return drawn <= rate;
}

}  // namespace hc
