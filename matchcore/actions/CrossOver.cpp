/*
 * Plays the two moves that take a player with the ball past his defender: a crossover, decided
 * while its clip runs, and a drive, decided on entry. For a crossover, OnEnter() fixes the side
 * and the end position, and Update() then reads the defender's stick inside the Blockable window
 * or draws against a rate after it. m_bDefenderOp stops these checks once there is an outcome. The
 * defender is then put into a beaten state, sent after the crosser by
 * PlayerState_DefenseCross::Follow(), or left as he is.
 */
#include "matchcore/actions/CrossOver.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/Defense.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/ReactionStates.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/TalentType.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;
using IM::Vector3;

namespace {

constexpr uint32_t JUMP_CROSS_ID = 3705;
constexpr std::array<uint32_t, 5> LOCAL_CROSS_IDS = {3706, 3801, 3802, 3803, 3804};  // crossovers on the spot
// After this skill, a defender who isn't beaten stays in his current state, because
// _DoDefenseCross() returns before it calls Follow().
constexpr uint32_t NEVER_FOLLOWED = 6502;

// Whether the crossover tries to beat the defender. A jump crossover and those on the spot don't.
bool IsContested(uint32_t skillId) {
    return skillId != JUMP_CROSS_ID &&
           std::find(LOCAL_CROSS_IDS.begin(), LOCAL_CROSS_IDS.end(), skillId) == LOCAL_CROSS_IDS.end();
}

bool CanBeBeaten(const Player& defender) {
    using enum PlayerStateType;
    // A defender in another state, for example already beaten or already following a crossover, is
    // left out of the decision.
    const PlayerStateType state = defender.m_StateMachine->curStateType();
    return state == eStand || state == eDefense || state == eRun || state == eRush;
}

// Returns where the player will be when the clip ends.
Vector3 GetEndPos(const Player& player, Name clip) {
    // The clip's root is sampled at its first and last moment, and only the difference counts. It
    // is added without being rotated, so GetNodePosition() has to supply it in the player's
    // orientation.
    Vector3 begin;
    Vector3 end;
    player.GetNodePosition(SampleNode::Root, clip, Number::zero, begin);
    player.GetNodePosition(SampleNode::Root, clip, player.animMgr->GetDuration(clip), end);
    return player.position() + (end - begin) / player.scale().x;
}

// Returns the side to which a move leads. For a forward move, the angle range of its input decides: it leads left
// within 180 to 360 degrees, and right within 0 to 180 degrees. An input without a range counts as right.
PlayerState_CrossOver::CrossDir DirectionOf(const SkillInput& input) {
    using enum PlayerState_CrossOver::CrossDir;
    // A forward range of 200 to 300 gives Left and 20 to 90 gives Right. A range across the
    // middle, such as 90 to 270, gives None, and then no contest follows the window.
    switch (input.moveDir) {
        case EDirection::eLeft:
            return Left;
        case EDirection::eRight:
            return Right;
        case EDirection::eForward: {
            const IM::Vector2& range = input.moveAngleRange;
            if (range.x >= IM::Math::HALF_CIRCLE && range.y >= IM::Math::HALF_CIRCLE) return Left;
            return range.x <= IM::Math::HALF_CIRCLE && range.y <= IM::Math::HALF_CIRCLE ? Right : None;
        }
        default:
            return None;
    }
}

}  // namespace

Number PlayerState_CrossOver::CalcCrossRate(const Player& crosser, const Player& defender) {
    return crosser.match->tables->hedge.crossOver.Calc(AttrOf(crosser, AttrSymbol::control),
                                                       AttrOf(defender, AttrSymbol::steal));
}

void PlayerState_CrossOver::OnEnter(PlayerState* lastState) {
    static const Name kRightHand{"RightHand"};
    static const Name kLeftHand{"LeftHand"};
    m_bDefenderOp = m_bChecked = crossSucess = false;
    // If the skill can't be entered, neither the counters nor the statistics change, but the flags
    // of the previous crossover are already cleared.
    if (!EnterSkill(lastState)) return;
    ++count;
    m_player.m_bMovedWithBall = true;
    const AnimAttr* clip = m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction);
    if (!clip) {
        Debug::LogErrorFormat("Current action: {0} in crossover id: {1}", m_curAction, m_curExecSkill->skill->id);
    }
    frameRate = m_player.animMgr->GetFrameRate(m_curAction);
    m_player.m_blockable->Init(clip, frameRate);
    const std::vector<SkillInput>& inputs = m_curExecSkill->curAction()->inputs;
    m_crossDir = inputs.empty() ? CrossDir::None : DirectionOf(inputs.front());
    m_player.FaceTo(m_basket->m_vShootTarget());
    eventRightHandTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kRightHand);
    eventLeftHandTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kLeftHand);
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
    // This stays fixed for the whole crossover, so a defender who follows later is sent to the end
    // of the move and not to the crosser's current position.
    targetPos = GetEndPos(m_player, m_curAction);
    ++m_player.mStatistics->data.cross_times;
}

bool PlayerState_CrossOver::_ValidDefender(const Player* defender) const {
    // The defender must be within 2.6 units and at most 55 degrees to either side of the crosser's
    // forward direction. The null test comes first because the other tests dereference him.
    return defender && CanBeBeaten(*defender) && m_player.GetDistToOther(defender) <= Number::Parts(2, 600) &&
           Vector3::Angle(m_player.forward(), m_player.GetDirToOther(defender)) <= Number::FromInt(55);
}

void PlayerState_CrossOver::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    const Blockable& window = *m_player.m_blockable;
    m_player.m_blockable->Update(m_time);
    Player* defender = m_player.m_defenseTarget;
    // Nothing is decided before the window opens, for skills that don't try to beat anyone, or
    // once m_bDefenderOp is set.
    if (!m_curExecSkill || !IsContested(m_curExecSkill->skill->id) || m_bDefenderOp || !defender ||
        (window.tooEarly() && !window.tooLate())) {
        return;
    }
    if (window.blockable()) {
        // This is tried again at each update within the window until the defender's stick gives an
        // answer.
        if (!m_bChecked && _ValidDefender(defender)) ReadDefender(*defender);
    } else if (m_crossDir != CrossDir::None && _ValidDefender(defender)) {
        // If the defender is out of reach when the window closes, later updates test him again, so
        // he can still be contested until the state ends.
        ContestDefender(*defender);
    }
}

// Decides by the defender's stick. If it points to the wrong side, the defender is beaten; otherwise he follows the
// crosser. Decides nothing yet if the stick isn't moved, or if a person holds the defender in the defensive stance. A
// tutorial can force the defender to be beaten.
void PlayerState_CrossOver::ReadDefender(Player& defender) {
    const bool isByHand =
        defender.operMode() == PlayerOperMode::Input && defender.m_StateMachine->IsIn(State::eDefense);
    const int direction = isByHand ? -1 : defender.m_curInputDir;
    // The rate passed in is zero, so a result of one can't stem from the players' attributes.
    const bool isForced = m_match.AdjustCrossRate(&m_player, &defender, Number::zero) == Number::one;
    if (direction == -1 && !isForced) return;
    // A direction of None is treated like Right here.
    const Vector3 side = m_crossDir == CrossDir::Left ? -m_player.right() : m_player.right();
    // isForced must be tested first: the direction can still be -1 then, and would be an invalid
    // index. In a crossover to the left, a stick to the crosser's right gives a negative product
    // and the defender is fooled. A stick at a right angle to the move gives zero, and he follows.
    const bool isFooled =
        isForced || Vector3::Dot(Player::moveDirections[static_cast<size_t>(direction)], side) < Number::zero;
    m_bDefenderOp = m_bChecked = true;
    if (!isFooled) {
        _DoDefenseCross(defender);
        return;
    }
    // The defender's two attributes are first combined into one whole number, which then takes the
    // place of an attribute in the second calculation.
    const Number steadiness =
        Number::FromInt(m_match.tables->hedge.crossOverDefense
                            .Calc(AttrOf(defender, AttrSymbol::disturb), AttrOf(defender, AttrSymbol::steal))
                            .truncate());
    const Number knock = m_match.tables->hedge.crossOver.Calc(AttrOf(m_player, AttrSymbol::control), steadiness);
    Debug::LogFormat("突破晃倒对冲值:{0}", knock);
    // He is beaten whatever is drawn. The draw only decides whether he also goes down.
    const PrecNumber drawn = m_match.m_random->precValue();
    BeatDefender(defender, drawn < PrecNumber(knock));
}

void PlayerState_CrossOver::ContestDefender(Player& defender) {
    const Number rate = m_match.AdjustCrossRate(&m_player, &defender, CalcCrossRate(m_player, defender));
    // Draws come from the match's shared generator. Adding, dropping or reordering one shifts the
    // later draws, and game clients that compute the same match would no longer agree.
    const Number drawn = m_match.m_random->value();
    crossed = drawn < rate;
    m_bDefenderOp = true;
    Debugger::Instance().AppendMessage("Cross succeed: {0} Rate:{1} Value: {2} ", crossed, rate, drawn);
    if (crossed) {
        m_player.EnableTalent(TalentType::CrossDown);
        // The chance of a fall starts at zero, so it is only what ApplyTalent() makes of it.
        const PrecNumber fall =
            m_player.ApplyTalent(SkillSpecParam::eCrossOver_crossed_falldown_rate, PrecNumber::zero);
        const PrecNumber drawnForFall = m_match.m_random->precValue();
        BeatDefender(defender, drawnForFall < fall);
    } else if (rate == Number::zero) {
        _DoDefenseCross(defender);
    }
}

void PlayerState_CrossOver::BeatDefender(Player& defender, bool isDown) {
    auto* beaten = defender.m_StateMachine->GetState<PlayerState_Sided>(isDown ? State::eCrossedDown : State::eCrossed);
    // The side is mirrored: the crosser's right is the left of a defender who faces him. The field
    // must be set before SetState() enters the state.
    beaten->left = m_crossDir == CrossDir::Right;
    defender.m_StateMachine->SetState(beaten);
    if (isDown) m_player.SetPlayerEvent(PlayerEventType::Converse);
    crossSucess = true;
    ++defendedCount;
    ++m_player.mStatistics->data.success_cross_times;
    if (m_curExecSkill) m_player.mStatistics->SkillUsageSuccess(m_curExecSkill->skill->id, true);
}

void PlayerState_CrossOver::_DoDefenseCross(Player& defender) {
    Debug::Log("match defense cross.");
    if (m_curExecSkill->skill->id == NEVER_FOLLOWED) return;
    // The defender gets only the rest of the clip. If the action is done at 1.2 seconds and the
    // decision falls at 0.4, he has 0.8 seconds.
    PlayerState_DefenseCross::Follow(defender, m_player, targetPos, _GetActionDoneTime() - m_time);
}

Name PlayerState_CrossOver::_OnIntepretAction(Name lHandActionId, Name rHandActionId) const {
    const Player* defender = m_player.m_defenseTarget;
    const SkillInstance* skill = m_curExecSkill;
    if (!skill || skill->skill->id != JUMP_CROSS_ID || !defender) {
        return PlayerState_Skill::_OnIntepretAction(lHandActionId, rHandActionId);
    }
    // A negative value means that the defender is to the left of the line to the basket, and
    // selects the left-hand clip. If he is exactly on the line, the right-hand clip is used.
    const Number side = Vector3::Cross(m_player.dirToBasket, m_player.GetDirToOther(defender)).y;
    return side < Number::zero ? lHandActionId : rHandActionId;
}

void PlayerState_CrossOver::_OnActionDone() {
    if (m_curExecSkill && m_curExecSkill->skill->id == JUMP_CROSS_ID) {
        m_stateMachine.SetState(State::eHold, true);
    } else {
        PlayerState_Skill::_OnActionDone();
    }
}

void PlayerState_CrossOver::OnExit() {
    // Part of a frame counts as a whole one: 0.71 seconds at 30 frames per second is 21.3, so 22.
    // A crossover that is cut short counts with the time it lasted.
    if (m_curExecSkill) minFrameCount = std::min(minFrameCount, (m_time * frameRate).ceiling());
    PlayerState_Skill::OnExit();
    if (m_player.m_bWithBall()) {
        // A time of zero is taken to mean that the clip has no such key frame. If both are
        // present, the left hand stays set, because it is assigned last.
        if (eventRightHandTime != Number::zero) m_player.m_eHandWithBall = PlayerHandWithBall::eRight;
        if (eventLeftHandTime != Number::zero) m_player.m_eHandWithBall = PlayerHandWithBall::eLeft;
    }
    Debug::Log("PlayerState_CrossOver.Exit!*****");
}

// -------------------------------------------------------------------------------------------------------------- drives

Number PlayerState_CutIn::CalcCrossRate(const Player& crosser, const Player& defender) {
    return crosser.match->tables->hedge.crossOver.Calc(AttrOf(defender, AttrSymbol::steal),
                                                       AttrOf(crosser, AttrSymbol::control));
}

void PlayerState_CutIn::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    m_player.FaceTo(m_basket->m_vShootTarget());
    const Vector3 end = GetEndPos(m_player, m_curAction);
    Player* defender = m_player.GetDefender();
    // Unlike in a crossover, neither distance nor angle matters here. Without a defender who can
    // be beaten, nothing is drawn and the clip simply plays.
    if (defender && CanBeBeaten(*defender)) {
        Number rate = CalcCrossRate(m_player, *defender);
        // This must precede the comparison, which is meant to use the adjusted rate. SumValue()
        // follows only if the rate was adjusted and the drive succeeded.
        const bool isChance = random.AdjustRate(rate);
        const Number drawn = m_match.m_random->value();
        const bool isSuccess = drawn < rate;
        Debugger::Instance().AppendMessage("CutIn succeed: {0} Rate: {1} Value: {2}", isSuccess, rate, drawn);
        if (isSuccess) {
            if (isChance) random.SumValue();
            m_player.mStatistics->SkillUsageSuccess(m_curExecSkill->skill->id, true);
        } else {
            // The clip's length is converted to playing time: 1.0 second at speed 1.25 takes 0.8
            // seconds. A beaten defender gets no new state, while one who holds out is sent to the
            // end of the drive.
            const Number time = m_player.animMgr->GetDuration(m_curAction) / m_player.animMgr->GetSpeed(m_curAction);
            PlayerState_DefenseCross::Follow(*defender, m_player, end, time);
        }
    }
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
}

}  // namespace hc
