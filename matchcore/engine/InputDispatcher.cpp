/*
 * Takes at most one waiting input per update and turns it into movement and a skill for one
 * player. AddInput fills the queue. Update takes the front input, blanks a command that isn't
 * allowed now, sets direction and move type, and hands the command through DispatchCommand to
 * CommandToAction, which looks for a skill and leaves it in the player. m_current and m_prev hold
 * this input and the one before, so that the release of a button can be noticed. The choice of an
 * attack may draw from the match's random numbers, so machines that compute the same match must
 * process the same inputs in the same order.
 */
#include "matchcore/engine/InputDispatcher.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/ProfileTool.h"
#include "matchcore/actions/PassHelper.h"
#include "matchcore/actions/PrepareToShoot.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/ai/AISystem_Assist.h"
#include "matchcore/ai/AutoDefenseTakeOver.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

constexpr Number RUSH_EXTENSION_TIME = Number::Parts(1, 300);

// Replaces Null by None in both fields of an input from the network. Both values mean "no direction" or "no button", so
// the rest of this class needn't check for Null.
TurnInput Normalized(TurnInput input) {
    if (input.dir == InputDirection::Null) input.dir = InputDirection::None;
    if (input.cmd == Command::Null) input.cmd = Command::None;
    return input;
}

}  // namespace

InputDispatcher::InputDispatcher(GameMatch& match, Player& receiver)
    : m_match(match), m_player(receiver), m_autoDefTakeOver(std::make_unique<AutoDefenseTakeOver>(match)) {}

// Defined here, where AutoDefenseTakeOver is a complete type. The header only declares it, and
// unique_ptr can't delete an incomplete type.
InputDispatcher::~InputDispatcher() = default;

// Clearing the queue keeps inputs from before the pause from being played after it. m_prev isn't
// reset, so the first input afterwards is still compared with the last one before the pause.
void InputDispatcher::set_m_enable(bool enable) {
    m_enabled = enable;
    if (!enable) inputQ.clear();
}

void InputDispatcher::AddInput(TurnInput input) {
    // Ignores inputs while the computer controls the player. They would stay in the queue, and delay all later inputs.
    // The check of m_enabled isn't enough, because goal shows and alley-oops may set it to true in the meantime.
    if (!m_enabled || m_player.operMode() != PlayerOperMode::Input || IsInputQBlock()) return;
    input = Normalized(input);
    // The comparison is with the front, which is the next input to be taken, not with the newest.
    // If A and B wait, another A is dropped, but another B is added.
    if (inputQ.empty() || inputQ.front() != input) inputQ.push_back(input);
}

bool InputDispatcher::IsInputQBlock() const {
    // AddInput and Update both test this, so while it holds, the queue neither grows nor shrinks,
    // and the waiting shot or pass stays at its front.
    return !inputQ.empty() && m_player.m_StateMachine->IsIn(PlayerStateType::eLockTurn) &&
           (inputQ.front().cmd == Command::Shoot || inputQ.front().cmd == Command::Pass);
}

void InputDispatcher::TransmitUncontrolInfo(const InputDispatcher& other) {
    m_idleTakeOver = other.m_idleTakeOver;
}

void InputDispatcher::Update(Number deltaTime) {
    if (!m_enabled) {
        // Both directions are reset, or the player would keep the direction of the last input that
        // was processed.
        m_player.set_m_dir(-1);
        m_player.m_curInputDir = -1;
        return;
    }
    // Without an input, the whole update is skipped: the sprint timer, automatic defence and the
    // idle check don't advance, and m_prev stays as it is.
    if (inputQ.empty() || IsInputQBlock()) return;
    m_current = Normalized(inputQ.front());
    inputQ.pop_front();
    // Only the command is dropped. The direction of the same input still moves the player.
    if (!IsAllowedNow(m_current.cmd)) m_current.cmd = Command::None;
    const auto [dir, cmd] = m_current;
    const bool isDefending = m_player.m_team->m_role == MatchRole::eDefense;
    AutoDefenseTakeOver& defending = *m_autoDefTakeOver;

    const ProfileTool section("InputDispatcher.Update.1");
    // Must run before UpdateInputDirection, which reads rushExtending to choose between running
    // and sprinting.
    UpdateExtendRushState(deltaTime);
    UpdateInputDirection();
    section.Next("InputDispatcher.Update.2");
    // The shot button was released during the shot, which ends the measurement of its strength. A
    // Shoot that IsAllowedNow has just turned into None counts as a release too.
    if (m_prev.cmd == Command::Shoot && cmd != Command::Shoot && m_player.shootStrength &&
        m_player.m_StateMachine->IsIn(PlayerStateType::eShoot)) {
        m_player.shootStrength->Stop();
    }

    // The defence button starts automatic defence, which pauses while the stick is used.
    if (cmd == Command::Defense) {
        if (!defending.InTakeOver()) defending.set_Enabled(true);
        // Overrides the direction that UpdateInputDirection has just set. m_curInputDir isn't
        // touched, and still tells where the stick points.
        m_player.set_m_dir(-1);
    }
    const UBasketball* ball = m_match.mCurScene->mBall();
    const BallState ballState = ball ? ball->m_ballState() : BallState::eNone;
    // Automatic defence lasts only while the ball is held, shot or passed. A scene without a ball
    // gives eNone, and so ends it as well.
    if (defending.InTakeOver() && ballState != BallState::eUseBall && ballState != BallState::eUseBall_Shoot &&
        ballState != BallState::eUseBall_Pass) {
        defending.set_Enabled(false);
    }
    // Repeats the defence command in each processed turn of the takeover, so that the button
    // needn't be held. It comes before DispatchCommand, so a skill found for the player's own
    // command replaces the defence skill. Boxout is left out, because it is a defensive action of
    // its own.
    if (isDefending && defending.InTakeOver() && ballState != BallState::eLoseBall && cmd != Command::Boxout) {
        CommandToAction(Command::Defense);
    }

    section.Next("InputDispatcher.Update.3");
    DispatchCommand();
    section.Next("InputDispatcher.Update.4");
    m_idleTakeOver.Update(m_player, m_current, deltaTime);

    section.Next("InputDispatcher.Update.5");
    // Settles the move type after the command was handled. Without a command, a used stick means
    // running, even if the type was eMT_Defense or eMT_Boxout, which UpdateInputDirection leaves
    // alone. An unused stick means standing, except during automatic defence, which keeps its move
    // type.
    if (dir != InputDirection::None) {
        defending.SetControlled();
        if (cmd == Command::None) m_player.m_moveType = core::MoveType::eMT_Run;
    } else if (cmd == Command::None && !defending.InTakeOver()) {
        m_player.m_moveType = core::MoveType::eMT_Stand;
    }
    if (isDefending) defending.Update(deltaTime);
    // Must stay last, because the checks for a released button above need the input of the
    // previous update.
    m_prev = m_current;
}

// Extends a sprint by RUSH_EXTENSION_TIME after its button was released.
void InputDispatcher::UpdateExtendRushState(Number deltaTime) {
    const bool isRushing = m_player.m_StateMachine->IsIn(PlayerStateType::eRush);
    // Leaving the sprint for another state ends the extension at once, since the next line then
    // finds no time left.
    if (!isRushing) rushExtRemain = Number::zero;
    if (rushExtRemain <= Number::zero) rushExtending = false;
    // Time is subtracted after the test for expiry. If the extension were three turns long, the
    // three updates after the release would leave 2, 1 and 0 turns, and the fourth would clear
    // rushExtending.
    rushExtRemain -= deltaTime;
    if (isRushing && m_prev.cmd == Command::Rush && m_current.cmd != Command::Rush) {
        rushExtending = true;
        rushExtRemain = RUSH_EXTENSION_TIME;
    }
}

void InputDispatcher::UpdateInputDirection() {
    // While movement is disabled, the player is stopped in each processed turn, and m_dir and
    // m_curInputDir keep their old values.
    if (!m_enableMove) {
        m_player.m_moveHelper->StopMove(core::MoveType::eMT_Stand);
        return;
    }
    // Inputs number the directions from 1, but the indices of moveDirections begin at 0. So an input direction of 0
    // becomes -1, which means no direction.
    m_player.set_m_dir(IsRealDirection(m_current.dir) ? static_cast<int>(m_current.dir) - 1 : -1);
    m_player.m_curInputDir = m_player.m_dir();
    const core::MoveType moveType = m_player.m_moveType;
    // Defending and boxing out have their own way of moving, so the stick changes the direction
    // there, but not the move type.
    if (moveType != core::MoveType::eMT_Defense && moveType != core::MoveType::eMT_Boxout && m_player.m_dir() != -1) {
        m_player.m_moveType =
            m_current.cmd == Command::Rush || rushExtending ? core::MoveType::eMT_Rush : core::MoveType::eMT_Run;
    }
}

// Whether a command is handled now. During live play, a mini game ignores all commands that it doesn't offer, because
// some of them would make its computer player stand still with the ball. Before and after live play, all commands are
// handled, even those that arrive late. A client that ignored them would compute a different match than the others.
bool InputDispatcher::IsAllowedNow(Command cmd) const {
    if (cmd == Command::None || cmd == Command::TouchScreen || cmd == Command::EndShowRule) return true;
    if (m_match.curState() != MatchStateType::ePlaying || m_match.m_gameTime->m_bTimeUp) return true;
    // A free dunk is judged as a dunk, so a mode that offers dunks accepts both.
    return m_match.IsCommandValid(cmd == Command::FreeDunk ? Command::Dunk : cmd);
}

void InputDispatcher::DispatchCommand() {
    switch (m_current.cmd) {
        case Command::TouchScreen:
            onScreenTouched();
            CommandToAction(Command::TouchScreen);
            break;
        case Command::BodyThrowCatch: {
            // The player's own ball takes precedence over the main ball of the scene.
            const UBasketball* ball = m_player.m_ball() ? m_player.m_ball() : m_match.mCurScene->mBall();
            const bool isRebound = ball && ball->m_ballState() == BallState::eRebound;
            // During a rebound, the press is passed on as None, so it can't start this action.
            CommandToAction(isRebound ? Command::None : Command::BodyThrowCatch);
            break;
        }
        case Command::EndShowRule:
            onEndShowRule();
            break;
        case Command::None: {
            AISystem_Assist* assist = m_player.m_aiAssist.get();
            // An empty input ends a delaying assist command. Otherwise CommandToAction would use
            // up the next different command just to clear it.
            if (assist && assist->IsDelayNextCommand(assist->curCommand())) assist->set_curCommand(Command::None);
            const auto* skillState = dynamic_cast<PlayerState_Skill*>(m_player.m_StateMachine->m_curState());
            // An empty input normally starts no search for a skill. The exception is a running
            // skill with combo frames, where moving the stick alone may select the follow-up.
            if (skillState && skillState->HasComboFrames() && IsRealDirection(m_current.dir)) {
                CommandToAction(Command::None);
            }
            break;
        }
        default:
            CommandToAction(m_current.cmd);
            break;
    }
}

// -------------------------------------------------------------------------------------------------------- skill choice

void InputDispatcher::CommandToAction(Command cmd) {
    // Attacks pass even when disabled, because ChooseAttack checks each kind separately. If Shoot
    // is disabled but Layup isn't, the shot button can still lead to a layup.
    const bool isAttack = cmd == Command::Shoot || cmd == Command::Layup || cmd == Command::Dunk;
    if (!m_enabled || (!isAttack && disabledCommand.contains(cmd))) return;
    if (m_player.m_team->m_role == MatchRole::eDefense && cmd == Command::Rush && m_autoDefTakeOver->InTakeOver())
        return;
    // Records the command before a skill is looked for, so curCommand changes even if none is
    // found.
    curCommand = cmd;
    const UBasketball* ball = m_match.mCurScene->mBall();
    if (cmd == Command::TraceBall && ball && ball->m_ballState() == BallState::eUseBall) return;
    if (AISystem_Assist* assist = m_player.m_aiAssist.get()) {
        // While the assist delays, a different command only ends the delay and is itself dropped.
        // The same command goes on as usual.
        if (assist->IsDelayNextCommand(assist->curCommand()) && cmd != assist->curCommand()) {
            assist->set_curCommand(Command::None);
            return;
        }
        assist->set_curCommand(cmd);
    }

    SkillSystem& skills = *m_player.m_skillSystem;
    SkillInstance* skill = nullptr;
    if (cmd == Command::Switch) {
        const ProfileTool section("InPutDispatcher.OnSwitch");
        // Runs before the direction is computed, so the search below, which also takes place for
        // Switch, sees what the switch has changed.
        m_match.OnSwitch(&m_player);
    }
    EDirection direction = GetMoveDirection(InputDirType::eBasket);
    switch (cmd) {
        case Command::Shoot:
            // The wind-up has already chosen its shot. Pressing again releases that skill through
            // m_toSkillInstance, without a new choice and without drawing a random number.
            if (const auto* windUp = dynamic_cast<PlayerState_PrepareToShoot*>(m_player.m_StateMachine->m_curState())) {
                m_player.m_toSkillInstance = windUp->mCachedShootSkill;
                return;
            }
            skill = skills.GetValidSkillInMatch(ChooseAttack(direction), direction);
            break;
        case Command::Rebound:
            skill = skills.GetVaildSkillInMatchSpecForRebound(direction);
            break;
        case Command::FreeDunk:
            skill = skills.GetVaildFreeDunkSkill();
            break;
        case Command::Pass: {
            // The target must be set first: the direction below is measured towards it, and
            // IsAlleyoopReady uses it without a check for null.
            if (!ChoosePassTarget()) return;
            direction = GetMoveDirection(InputDirType::ePassTarget);
            Debug::LogFormat("Pass dir: {0}", direction);
            skill = skills.GetValidSkillInMatch(IsAlleyoopReady() ? Command::Alleyoop : Command::Pass, direction);
            break;
        }
        default:
            skill = skills.GetValidSkillInMatch(cmd, direction);
            break;
    }
    // A skill cached earlier remains in place when this command finds none.
    if (!skill) return;
    if (MatchShootTurnCondition(*skill->skill)) {
        TurnImmediatelyCacheShoot();
        return;
    }
    skill->curInput.moveDir = direction;
    skill->curInput.inputType = InputDirType::eBasket;
    // Stores the command of the skill found, which may differ from the button: a press of Shoot
    // can yield a Layup.
    skill->curInput.cmd = skill->skill->command();
    m_player.m_cachedSkillInstance = skill;
}

// Chooses what the shot button does: a shot, a layup or a dunk. If several are possible, the choice is random, weighted
// by the player's attributes.
Command InputDispatcher::ChooseAttack(EDirection direction) {
    std::vector<OffenseType> candidates;
    for (const auto& [type, cmd] :
         {std::pair(OffenseType::eShot, Command::Shoot), std::pair(OffenseType::eLayup, Command::Layup),
          std::pair(OffenseType::eDunk, Command::Dunk)}) {
        if (m_player.m_skillSystem->GetSkillList(cmd, direction) && !disabledCommand.contains(cmd)) {
            candidates.push_back(type);
        }
    }
    // If nothing is possible, a shot is tried. As a single candidate, it needs no random number.
    if (candidates.empty()) candidates.push_back(OffenseType::eShot);
    switch (CalcOffenseType(candidates)) {
        case OffenseType::eLayup:
            return Command::Layup;
        case OffenseType::eDunk:
            return Command::Dunk;
        default:
            return Command::Shoot;
    }
}

// Picks a type with a probability proportional to its attribute. Near the basket, with 50 for the
// shot, 30 for the layup and 20 for the dunk, the shares are 0.5, 0.3 and 0.2, and add up to 0.5,
// 0.8 and 1. A random value of 0.6 passes the first limit but not the second, so it gives a layup.
InputDispatcher::OffenseType InputDispatcher::CalcOffenseType(const std::vector<OffenseType>& candidates) {
    if (candidates.size() == 1) return candidates[0];
    const core::Area area = m_player.area;
    const auto attributeOf = [area](OffenseType type) {
        const bool isInside = area == core::Area::eNear || area == core::Area::eSpecial;
        // An empty name means that the type can't be chosen from this area. From far away, only
        // the shot has an attribute.
        if (area == core::Area::eFar) return type == OffenseType::eShot ? AttrSymbol::shoot_far : Name();
        if (area != core::Area::eMiddle && !isInside) return Name();
        if (type == OffenseType::eLayup) return AttrSymbol::layup;
        if (type == OffenseType::eDunk) return AttrSymbol::dunk;
        return isInside ? AttrSymbol::shoot_near : AttrSymbol::shoot_middle;
    };
    Debugger& debugger = Debugger::Instance();
    debugger.SetMessage("Attr of offense type: ");
    std::vector<std::pair<OffenseType, Number>> weights;
    Number sum;
    for (const OffenseType type : candidates) {
        const Name attribute = attributeOf(type);
        if (attribute.empty()) continue;
        weights.emplace_back(type, Number::FromInt(m_player.GetAttr(attribute)));
        sum += weights.back().second;
        debugger.AppendMessage("{0} {1}", type, weights.back().second);
    }
    for (auto& [type, weight] : weights) {
        weight = weight / sum;
        debugger.AppendMessage("{0}: {1}", type, weight);
    }
    // Drawn even if one weight or none is left. An added or omitted draw would shift all later
    // random numbers of the match, and with them its digest.
    const Number value = m_match.m_random->value();
    debugger.AppendMessage(" Random: {0}\n", value);
    Number reached;
    for (const auto& [type, weight] : weights) {
        reached += weight;
        if (reached >= value) return type;
    }
    // Reached if no candidate has an attribute here, or if rounding leaves the sum of the shares
    // just below the random value.
    return OffenseType::eShot;
}

// Chooses the receiver of a pass, unless m_passTarget is already set. If a press of the button leads to no pass,
// m_passTarget stays set, and the next press uses it. Returns false if there is no receiver.
bool InputDispatcher::ChoosePassTarget() {
    if (!m_player.m_passTarget) m_player.m_passTarget = PassHelper::ChoosePassTarget(m_player);
    return m_player.m_passTarget != nullptr;
}

// Requires a pass target. Both passer and receiver need the active buff, and the receiver must
// play PF or C. On success, this also stores the receiver in m_alleyTarget; otherwise the old
// value stays.
bool InputDispatcher::IsAlleyoopReady() {
    Player* target = m_player.m_passTarget;
    const bool isInsidePlayer =
        target->m_position == core::PositionType::PT_PF || target->m_position == core::PositionType::PT_C;
    if (!isInsidePlayer || !m_player.m_buffSystem->IsActive(BuffName::Alleyoop) ||
        !target->m_buffSystem->IsActive(BuffName::Alleyoop)) {
        return false;
    }
    m_player.m_alleyTarget = target;
    return true;
}

// Whether the player must turn before this shot, because he faces more than 45 degrees away from the basket. Always
// false at present, because Player::IsDribbleMove() is.
bool InputDispatcher::MatchShootTurnCondition(const SkillAttr& skill) const {
    constexpr int32_t kTurnFirst = 3;
    return std::find(skill.condition.begin(), skill.condition.end(), kTurnFirst) != skill.condition.end() &&
           m_player.IsDribbleMove() && Vector3::Angle(m_player.forward(), m_player.dirToBasket) > Number::FromInt(45);
}

void InputDispatcher::TurnImmediatelyCacheShoot() {
    const Number angle = Vector3::FromToAngle(Vector3::forward, m_player.dirToBasket);
    // The remainder wraps an index past the end back to the start: with 24 directions, 24 becomes
    // 0.
    m_player.set_m_dir(MatchUtils::AngleToDir(angle) % static_cast<int>(Player::moveDirections.size()));
    m_player.m_StateMachine->SetState(PlayerStateType::eLockTurn);
    // Queued directly, without the checks of AddInput. Once this shot is at the front,
    // IsInputQBlock holds it there until the player leaves eLockTurn.
    inputQ.push_back({InputDirection::None, Command::Shoot});
}

// ---------------------------------------------------------------------------------------------------------- directions

EDirection InputDispatcher::GetMoveDirection(InputDirType type) const {
    if (!m_enabled) return EDirection::eNone;
    Vector3 direction = m_player.moveDirection;
    if (type == InputDirType::ePassTarget) {
        if (m_player.m_passTarget) {
            direction = m_player.GetDirToOther(m_player.m_passTarget);
        } else {
            Debug::LogError("No pass target.");
            direction = Vector3::forward;
        }
    }
    // A player who stands still has no direction, so the search for a skill gets eNone.
    if (direction == Vector3::zero) return EDirection::eNone;
    switch (type) {
        case InputDirType::ePlayer:
        case InputDirType::ePassTarget:
            return GetMoveDirection(m_player.forward(), direction);
        case InputDirType::eBasket:
            return GetMoveDirection(m_player.dirToBasket, direction);
        default:
            return GetMoveDirection(Vector3::forward, direction);
    }
}

// Compares cosines instead of angles, so both vectors should have length 1. The limits are about
// 0.707 and -0.707. For forward (0, 0, 1) and dir (1, 0, 0), the dot product is 0, so it is a
// side, and the y of the cross product is 1, which means right. Exactly 45 degrees still counts as
// a side.
EDirection InputDispatcher::GetMoveDirection(const Vector3& forward, const Vector3& dir) {
    static const Number COS45 = IM::Math::Cos(IM::Math::PI / Number::FromInt(4));
    static const Number COS135 = IM::Math::Cos(IM::Math::PI / Number::FromInt(4) + IM::Math::HALF_PI);
    const Number along = Vector3::Dot(forward, dir);
    if (along < COS135) return EDirection::eBack;
    if (along > COS45) return EDirection::eForward;
    const Number side = Vector3::Cross(forward, dir).y;
    if (side == Number::zero) return EDirection::eNone;
    return side < Number::zero ? EDirection::eLeft : EDirection::eRight;
}

const Vector3& LockTurnHelper::GetLockTurnTo(int dir) {
    // Directions 23, 0 and 1 become 0, directions 2 to 4 become 3, and so on. An invalid direction becomes 0.
    const int place = dir == 23 ? 0 : dir >= 0 && dir < 23 ? dir + 1 : 0;
    // The added 1 centres each group of three on its result, and the integer division drops the
    // rest: direction 4 gives place 5 and index 3, direction 22 gives place 23 and index 21.
    return Player::moveDirections[static_cast<size_t>(place / 3 * 3)];
}

}  // namespace hc
