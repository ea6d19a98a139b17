/*
 * Settles a block in one go on entering the state, then plays out the stored result later in the
 * clip. OnEnter takes a snapshot of the attacker, runs the checks and the random draw, and on
 * success fills m_loseBallContext with the point of contact and the ball's new velocity. ClaimBall
 * can still turn that success into a failure, and AimBall can bend the velocity. Update waits
 * until the clip passes eventBlockTime and calls _OnBlock once, which applies the result to the
 * ball first and then to the attacker. The steps draw from the match's shared random generator, so
 * changing their order or number changes what later draws return.
 */
#include "matchcore/actions/Block.h"

#include "base/Debug.h"
#include "base/ProfileTool.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/Dunk.h"
#include "matchcore/actions/Layup.h"
#include "matchcore/actions/PassHelper.h"
#include "matchcore/actions/ShotRate.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"
#include "matchcore/terms/PredefColor.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Quaternion;
using IM::Vector3;

namespace {

// Ids of block skills with an additional effect.
constexpr uint32_t BLOCK_AND_PASS = 3300;
// Tested with HasSkill(), so it works alongside whichever block skill is being executed. The other
// ids here are compared with the executing skill.
constexpr uint32_t KNOCKS_DOWN = 3601;
bool CatchesBall(uint32_t skillId) {
    return skillId == 3600 || skillId == 100600;
}

constexpr Number BODY_RADIUS = Number::Parts(0, 700);  // metres; a blocked ball doesn't fly through bodies

// Drops the fraction, so an attribute of 80.7 plus a skill addition of 5 counts as 85, not 85.7.
Number Whole(Number value) {
    return Number::FromInt(value.truncate());
}

}  // namespace

// What is blocked: a jump shot, a layup or a dunk.
struct PlayerState_Block::Target {
    // Takes a snapshot of the attacker's current state. The pointers are good only while he stays
    // in that state, so a Target is built for one attempt and not kept. The skill stays null if
    // his state is not a skill state, and users of it must check.
    Target(UBasketball& ball_, Player& attacker_)
        : ball(ball_)
        , attacker(attacker_)
        , state(attacker_.m_StateMachine->m_curState())
        , type(attacker_.m_StateMachine->curStateType()) {
        if (const auto* skillState = dynamic_cast<const PlayerState_Skill*>(state)) skill = skillState->m_curExecSkill;
    }

    bool IsShot() const { return type == State::eShoot; }
    bool IsLayup() const { return type == State::eLayup; }
    bool IsDunk() const { return type == State::eDunk || type == State::aAlleyoopDunk; }
    Number time() const { return state->clipTime(); }
    Number KeyTime(Name key) const { return attacker.GetAnimKeyFrameTime(type, state->m_curAction, key); }
    // Returns the exact time of the dunk's key frame. KeyTime() rounds up to whole updates.
    Number DunkTime() const {
        // Without attributes or a dunk key frame the result is zero. CheckTiming() then sees a
        // dunk that is already over, and the block fails.
        const AnimAttr* attr = attacker.m_animAttributes.GetAnimAttrById(type, state->m_curAction);
        const KeyFrame* dunk = attr ? attr->GetKeyFrame(kOnDunk) : nullptr;
        return dunk ? dunk->TimeAt(attacker.animMgr->GetFrameRate(state->m_curAction)) : Number::zero;
    }
    // Gives the world position of one of the attacker's nodes at any time of his current clip,
    // including times still to come. If it can't be sampled, the ball's present position stands
    // in.
    Vector3 NodeAt(SampleNode node, Number clipTime) const {
        const AnimationManager::PlayInfo& clip = attacker.animMgr->GetPlayInfo(state->m_curAction);
        Vector3 position;
        return attacker.animMgr->GetWorldNodePos(node, clip, clipTime, position) ? position : ball.position();
    }

    UBasketball& ball;
    Player& attacker;
    const PlayerState* state;
    PlayerStateType type;
    const SkillInstance* skill = nullptr;
};

// Everything from the last block is cleared first, because the state object is reused. The key
// frame time must be known before Attempt(), which compares it with the attacker's clip.
void PlayerState_Block::OnEnter(PlayerState* lastState) {
    const ProfileTool section("PlayerState_Block.OnEnter.1");
    m_success = m_bFailDown = eventHandled = m_blockAndGrabBall = false;
    m_failReason = FailReason::None;
    m_loseBallContext = {};
    if (!EnterSkill(lastState)) return;
    ++count;
    eventBlockTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnBlock);
    UBasketball* ball = m_match.mCurScene->mBall();
    Player* attacker = BlockHelper::ShooterOf(ball);
    ++m_player.mStatistics->data.block_times;
    section.Next("PlayerState_Block.OnEnter.2");
    if (attacker) {
        m_player.FaceTo(attacker->position());
        // A ball that another block has already won, or that somebody has claimed, is not
        // contested again. m_failReason then stays None, and OnFailure() reports no reason to the
        // listeners.
        if (!ball->m_bBlockSuccess && !ball->m_picker) Attempt(Target(*ball, *attacker));
    }
    section.Next("PlayerState_Block.OnEnter.3");
    if (ball) {
        // This must come after Attempt(). Claiming sets m_picker, and Attempt() is skipped when
        // the ball has a picker, so a catching skill would otherwise shut itself out. It must also
        // come before the check of m_success, which it may clear.
        ClaimBall(*ball);
        if (!m_success) OnFailure(*ball, attacker);
    }
    // Success can only come from Attempt(), which needs an attacker, so the pointer is not null
    // here.
    if (m_success) {
        ++succCount;
        maxDist2TargetOnSucc = Math::Max(maxDist2TargetOnSucc, m_player.GetDistToOther(attacker));
    }
    AimBall();
    m_player.animMgr->CrossFade(m_curAction, false);
}

// --------------------------------------------------------------------------------------------------------- the contest

void PlayerState_Block::Attempt(const Target& target) {
    // Stays false if a check fails before the random draw. valid_block_times therefore counts only
    // the attempts that chance decided, while block_times counts every block that was entered.
    bool isDrawn = false;
    const FailReason reason = Judge(target, isDrawn);
    m_success = reason == FailReason::None;
    if (reason != FailReason::NoShooter) m_failReason = reason;  // without a shooter there was nothing to block
    if (isDrawn) ++m_player.mStatistics->data.valid_block_times;
    if (m_success) {
        // PlanContact() changes the ball at once, not only this state: it marks it as blocked and
        // may replace its flight. It must run only for a block that has succeeded.
        const Vector3 contact = PlanContact(target);
        m_loseBallContext = {contact, GetBallVelocity(contact, target.attacker)};
    }
    Debug::LogFormat("block success: {0}", m_success);
    Debug::LogFormat("block ball pos: {0}, vel: {1}", m_loseBallContext.vInitPos, m_loseBallContext.vInitVel);
    if (!m_success) Debug::LogFormat("Block fail reason: {0}", m_failReason);
    m_player.mStatistics->SkillUsageSuccess(m_curExecSkill->skill->id, m_success);
}

// Runs the checks in a fixed order, and the first that fails gives the reason: ball, attacker's
// state, hidden pass, block window, area, timing, and last the draw. Apart from the record of
// earlier draws it changes nothing in the match but the random generator.
PlayerState_Block::FailReason PlayerState_Block::Judge(const Target& target, bool& isDrawn) {
    const BallState ballState = target.ball.m_ballState();
    if (target.ball.m_bReachMaxHeight || (ballState != BallState::eUseBall_Shoot && ballState != BallState::eUseBall)) {
        Debug::Log("496 failed.");
        return FailReason::TooLate;
    }
    if (!target.IsShot() && !target.IsLayup() && !target.IsDunk()) {
        Debug::LogFormat("Block failed, cur attacker state: {0}", target.type);
        return FailReason::NoShooter;
    }
    const auto* layup = dynamic_cast<const PlayerState_Layup*>(target.state);
    // A layup or dunk that carries a pass skill will not end in a shot, so it can't be blocked as
    // one.
    if (layup && layup->passSkillInstance()) return FailReason::LayupPass;
    const auto* dunk = dynamic_cast<const PlayerState_Dunk*>(target.state);
    if (dunk && dunk->passSkillInstance()) return FailReason::DunkPass;

    const Blockable& window = *target.attacker.m_blockable;
    if (!window.blockable()) {
        Debugger::Instance().SetMessage("Out of block range.");
        return window.tooEarly() ? FailReason::TooEarly : FailReason::TooLate;
    }
    const FailReason place = BlockHelper::CheckArea(&target.ball, m_player, m_curExecSkill);
    if (place != FailReason::None) {
        Debugger::Instance().SetMessage("Block failed, not in AOD");
        return place;
    }
    const FailReason timing = CheckTiming(target);
    if (timing != FailReason::None) return timing;

    Number rate = m_match.AdjustBlockRate(&target.attacker, &m_player, CalcRate(target));
    // Each attacker has his own record. OnEnter() doesn't reset the records, so they carry over
    // from one block to the next.
    PseudoRandom& record = random[&target.attacker];
    const bool isChance = record.AdjustRate(rate);
    isDrawn = true;
    // A blocker whose stick matches the shooter's move has a better chance.
    const SkillAction* action = target.skill ? target.skill->curAction() : nullptr;
    // The bonus is applied after the record has adjusted the rate, so the record doesn't take it
    // into account. Only jump shots get it.
    if (target.IsShot() && action && m_curExecSkill->curInput.moveDir == action->block_key.moveDir) {
        rate *= CoreConst::MATCHED_KEY_BLOCK_RATE_ADJUST;
        Debug::Log("Match block key.");
    }
    const Number drawn = m_match.m_random->value();
    Debug::LogFormat("Block rate: {0} value: {1}", rate, drawn);
    Debugger::Instance().SetMessage("Block rate: {0} value: {1}", rate, drawn);
    // The comparisons differ at the edge. With a rate of 0 and a draw of exactly 0, a shot or
    // layup is blocked but a dunk is not.
    const bool isSuccess = target.IsDunk() ? drawn < rate : drawn <= rate;
    if (isSuccess && isChance) record.SumValue();
    return isSuccess ? FailReason::None : FailReason::Random;
}

// Checks whether the blocker's hand arrives in time. A jump shot must be released after the blocker has jumped, but
// before his hand arrives. A dunk must not be over before his hand arrives. A layup can be blocked before and after its
// release.
PlayerState_Block::FailReason PlayerState_Block::CheckTiming(const Target& target) const {
    if (target.IsShot()) {
        // Time left until the release, which must lie between 0 and eventBlockTime. With the
        // release at 0.6 and the shooter's clip at 0.4, 0.2 is left: a hand that arrives after 0.3
        // blocks the shot, but one that arrives after 0.1 is too early.
        const Number untilRelease = target.KeyTime(kOnShoot) - target.time();
        if (untilRelease < Number::zero) {
            Debug::Log("PlayerState_Block: block failed, ball has been shot.");
            return FailReason::InvalidBallShotState;
        }
        if (eventBlockTime < untilRelease) {
            Debug::Log("PlayerState_Block: block failed, ball will not be shot when block time.");
            return FailReason::InvalidBallShotState;
        }
    } else if (target.IsDunk() && target.DunkTime() - target.time() < eventBlockTime) {
        Debugger::Instance().SetMessage("block too late, dunk goal!");
        return FailReason::InvalidBallShotState;
    }
    return FailReason::None;
}

// Sets the block value against the attacker's anti-block value on a curve chosen by the kind of
// shot and its area, then lets the special attributes of both skills change the rate.
Number PlayerState_Block::CalcRate(const Target& target) const {
    const ProfileTool section(target.IsDunk() ? "_CalcBlockDunk" : "_CalcBlock");
    const HedgingValues& hedge = m_match.tables->hedge;
    const std::optional<Number> side = ShotRate::SkillBonus(m_curExecSkill, 2);
    if (!side) Debug::Log("No side effect data.");
    // The skill's addition to the block attribute only counts against jump shots.
    const uint32_t addition = target.IsShot() ? AdditionOf(m_player, SkillAddition::block) : 0;
    // The sum is cut to a whole number before the reduction scale is applied, so the scaled value
    // can have a fraction again. Swapping the two steps would change the rates.
    Number block = Whole(hedge.block.Calc(AttrOf(m_player, AttrSymbol::block), AttrOf(m_player, AttrSymbol::jump)) +
                         Number::FromInt(addition));
    Debug::LogFormat("盖帽值：{0}", block);
    block *= m_match.GetAttrReduceScale(AttrSymbol::block, &m_player);

    const auto attackerSpec = [&](SkillSpecParam param, Number rate) {
        return target.skill ? ApplySpec(target.attacker.GetSkillSpecialAttribute(param, target.skill), rate) : rate;
    };
    const auto blockerSpec = [&](Number rate) {
        return ApplySpec(m_player.GetSkillSpecialAttribute(SkillSpecParam::eBlock_rate, m_curExecSkill), rate);
    };
    const Command command = target.skill ? target.skill->skill->command() : Command::Null;
    // A dunk always goes through the curve. A jump shot or layup does so only if the attacker's
    // skill has the matching command. Otherwise the rate keeps its initial value, and the skill's
    // side bonus is not added.
    const bool isContest = target.IsDunk() || command == (target.IsShot() ? Command::Shoot : Command::Layup);
    Number rate;
    if (isContest) {
        const Number anti = Whole(hedge.antiBlock.Calc(AttrOf(target.attacker, AttrSymbol::anti_disturb),
                                                       AttrOf(target.attacker, AttrSymbol::jump)) +
                                  Number::FromInt(AdditionOf(target.attacker, SkillAddition::anti_block)));
        Debug::LogFormat("抗盖帽值：{0}", anti);
        // Only the first area in the skill's list counts. Without a skill or an area the value is
        // eInvalid, which leads to the Spec curve below.
        const auto area = target.skill && !target.skill->skill->area.empty()
                              ? static_cast<core::Area>(target.skill->skill->area.front())
                              : core::Area::eInvalid;
        const auto curveOf = [area](const HedgingHelper& middle, const HedgingHelper& near, const HedgingHelper& spec) {
            return area == core::Area::eMiddle ? &middle : area == core::Area::eNear ? &near : &spec;
        };
        // Far is tested only for jump shots. A layup or dunk with the area eFar falls through to
        // its Spec curve.
        const HedgingHelper* curve =
            target.IsLayup()           ? curveOf(hedge.blockLayupMiddle, hedge.blockLayupNear, hedge.blockLayupSpec)
            : target.IsDunk()          ? curveOf(hedge.blockDunkMiddle, hedge.blockDunkNear, hedge.blockDunkSpec)
            : area == core::Area::eFar ? &hedge.blockShootFar
                                       : curveOf(hedge.blockShootMiddle, hedge.blockShootNear, hedge.blockShootSpec);
        rate = curve->Calc(block, anti) + side.value_or(Number::zero);
    }
    // The order of the two adjustments differs: for a layup the blocker's comes first, otherwise
    // the attacker's. It matters when one adds and the other multiplies: 0.4 plus 0.1, then
    // halved, is 0.25, but halved first it is 0.3.
    if (target.IsShot()) return blockerSpec(attackerSpec(SkillSpecParam::eShoot_antiBlock, rate));
    if (target.IsLayup()) return attackerSpec(SkillSpecParam::eLayup_antiBlock, blockerSpec(rate));
    return blockerSpec(attackerSpec(SkillSpecParam::eDunk_antiBlock, rate));
}

// ----------------------------------------------------------------------------------------------------- the ball's path

// Returns the point where the blocker's hand will meet the ball. If the shooter releases the ball before that, it gets
// a flight that misses.
Vector3 PlayerState_Block::PlanContact(const Target& target) {
    UBasketball& ball = target.ball;
    // Set now, long before the hand arrives, so that a second blocker who jumps in the meantime
    // doesn't contest the same ball.
    ball.m_bBlockSuccess = true;
    // Picks a missing flight for a shot taken at the first point, but starts it at the hand. If
    // there is none, the ball keeps the flight it has and the caller gets an empty one.
    const auto giveMiss = [&](const Vector3& from, const Vector3& hand) {
        const ShootSolution* miss = m_match.tables->flights.GetShootSolution(
            *m_match.m_random, m_basket->m_vShootTarget(), from, false, ShootSolutionType::Shoot, false);
        if (!miss) {
            Debug::LogError("No shoot solution can be set to block.");
            return ShotFlight();
        }
        ShotFlight flight(miss);
        flight.m_vStartPos = hand;
        ball.set_m_shootSolution(flight);
        return flight;
    };
    // The blocker's clip starts now, while the attacker's is already running. With the attacker at
    // 0.4 and a block time of 0.3, the contact falls at 0.7 in the attacker's clip.
    const Vector3 handOnBlock = target.NodeAt(SampleNode::Ball, target.time() + eventBlockTime);
    if (target.IsShot()) {
        const ProfileTool section("_BeginBlockShoot");
        giveMiss(target.attacker.position(), target.NodeAt(SampleNode::Ball, target.KeyTime(kOnShoot)));
        Vector3 hand;
        // CheckTiming() has made sure that the shot is released by the time of contact, so the
        // blocker's own right hand sets the point. The attacker's sample serves only if that hand
        // can't be sampled.
        return m_player.GetNodePosition(SampleNode::RHand, m_curAction, eventBlockTime, hand) ? hand : handOnBlock;
    }
    if (target.IsLayup()) {
        const ProfileTool section("_BeginBlockLayup");
        const Number release = target.KeyTime(kOnLayupShot);
        // Negative if the ball will still be in the attacker's hand. With the clip at 0.4 and a
        // block time of 0.3, a release at 0.9 gives -0.2, and the hand's position is used. A
        // release at 0.5 gives 0.2, and the contact is where the missing flight is 0.2 after its
        // start.
        const Number sinceRelease = eventBlockTime - (release - target.time());
        const Vector3 hand = target.NodeAt(SampleNode::Ball, release);
        const Vector3 contact =
            sinceRelease < Number::zero
                ? handOnBlock
                : giveMiss(target.NodeAt(SampleNode::Root, release), hand).GetPosition(sinceRelease).value_or(hand);
        if (Debugger& debugger = Debugger::Instance(); debugger.EnableDebugMsg) {
            Vector3 blockingHand;
            m_player.GetNodePosition(SampleNode::RHand, m_curAction, eventBlockTime, blockingHand);
            debugger.DrawSphere("Ball pos when layup", hand, PredefColor::Yellow, kMarkerSize);
            debugger.DrawSphere("Hand pos", blockingHand, PredefColor::Blue, kMarkerSize);
            debugger.DrawSphere("Ball pos", contact, PredefColor::Red, kMarkerSize);
        }
        return contact;
    }
    // A dunk needs no missing flight: CheckTiming() has ensured that the hand arrives no later
    // than the dunk, so the ball is met in the attacker's hand.
    const ProfileTool section("_BeginBlockDunk");
    m_bMoveForward = false;
    return handOnBlock;
}

// Returns a random velocity with which the ball flies past both players. If ten tries find none, the ball flies to the
// side. Draws one random number, and two more for each try.
Vector3 PlayerState_Block::GetBallVelocity(const Vector3& ballPos, const Player& attacker) {
    // A player as seen from the ball: a direction and half the angle that his body covers. At a
    // distance of 0.7 the half angle is 45 degrees, and at 1.4 it is about 27, so a near player
    // closes off more ways.
    struct Body {
        Body(const Player& player, const Vector3& from)
            : distance(MatchUtils::HorizonalDistance(player.position(), from))
            , direction(MatchUtils::HorizonalNormalized(player.position(), from))
            , halfAngle(Math::Rad2Deg(Math::Atan2(BODY_RADIUS, distance))) {}
        bool Stops(const Vector3& way) const { return Vector3::Angle(way, direction) < halfAngle; }
        Number distance;
        Vector3 direction;
        Number halfAngle;
    };
    IM::Random& generator = *m_match.m_random;
    // Drawn once, before the tries, so a rejected direction doesn't change the power. It scales
    // the upward part too: a power of 4 gives 4 along the floor and 2 upwards.
    const Number power = generator.Range(Number::one, Number::FromInt(5));
    const Body blocker(m_player, ballPos);
    const Body shooter(attacker, ballPos);
    const auto turned = [this](Number angle) { return Quaternion::AngleAxis(angle, Vector3::up) * m_player.forward(); };
    constexpr int kTries = 10;
    for (int i = 0; i < kTries; ++i) {
        const bool isFront = generator.value() < Number::half;
        // Angles are measured from the blocker's forward direction. The 270 degrees in front and
        // at the sides share one half of the tries, and the 90 degrees behind him get the other
        // half, so a given direction behind him is three times as likely.
        const Number angle = isFront ? generator.Range(Number::FromInt(-135), Number::FromInt(135))
                                     : generator.Range(Number::FromInt(135), Number::FromInt(225));
        Debug::LogFormat("Fly dir on block, Random angle:{0} front:{1}", angle, isFront);
        const Vector3 way = turned(angle);
        if (blocker.Stops(way) || shooter.Stops(way)) continue;
        Debug::LogFormat("Block velocity: power:{0} angle:{1}", power, angle);
        return Vector3{way.x, Number::half, way.z} * power;
    }
    Debug::LogWarningFormat(
        "Can't determine ball fly dir on block.\nBlocker dist:{0} angle:{1} Attacker dist:{2} angle:{3}",
        blocker.distance, blocker.halfAngle, shooter.distance, shooter.halfAngle);
    // Reached when the players cover most of the circle. With the ball between them, 0.3 from
    // each, each covers about 134 degrees. This direction is not tested against their bodies.
    const Vector3 aside = turned(Math::QTR_CIRCLE);
    return Vector3{aside.x, Number::half, aside.z} * power;
}

// ---------------------------------------------------------------------------------------------- carrying out the block

// Claims the ball if the skill catches or passes it, so that nobody else can take it. This happens even if the block
// has failed. If the ball is already claimed, or in the basket, the block fails.
void PlayerState_Block::ClaimBall(UBasketball& ball) {
    const uint32_t id = m_curExecSkill->skill->id;
    if (id != BLOCK_AND_PASS && !CatchesBall(id)) return;
    if (ball.m_picker || ball.m_bGoal) {
        m_success = false;
    } else {
        ball.m_picker = &m_player;
    }
}

void PlayerState_Block::OnFailure(const UBasketball& ball, const Player* attacker) {
    m_speed = m_player.forward();
    m_bMoveForward = false;
    // Only a failed block close to a dunk can knock the blocker over, and only then is a number
    // drawn. The fall itself waits for _OnBlock().
    if (attacker && attacker->m_StateMachine->IsIn(State::eDunk) && m_player.GetDistToOther(attacker) < Number::one) {
        m_bFailDown = m_match.m_random->value() > Number::half;
    }
    // A blocker 3 or more away from the ball gets no message. The fall above is already decided by
    // then, so it doesn't depend on this distance.
    if (MatchUtils::HorizonalDistance(m_player.position(), ball.position()) >= Number::FromInt(3)) return;
    const auto tell = [this](SkillFailReason reason) {
        m_match.Notify(&IGameMatchListener::OnSkillFailed, &m_player, Command::Block, reason);
    };
    switch (m_failReason) {
        case FailReason::InvalidAngle:
            return tell(SkillFailReason::InvalidAngle);
        case FailReason::InvalidDist:
            return tell(SkillFailReason::InvalidDist);
        case FailReason::TooEarly:
            return tell(SkillFailReason::TooEarly);
        case FailReason::TooLate:
            return tell(SkillFailReason::TooLate);
        // The remaining reasons, such as bad luck in the draw or a wrong release time, are not
        // reported to the listeners.
        default:
            return;
    }
}

// Redirects the blocked ball: to a team-mate, if the skill also passes, or to where the game mode wants it.
void PlayerState_Block::AimBall() {
    Vector3& velocity = m_loseBallContext.vInitVel;
    const Vector3& from = m_loseBallContext.vInitPos;
    if (m_curExecSkill->skill->id == BLOCK_AND_PASS) {
        // This runs after a failed block as well, so the number is drawn, and a pass target may be
        // set, whether or not the block succeeded.
        Player* mate = m_match.m_random->Range(0, 2) == 0 ? PassHelper::ChoosePassTarget(m_player) : nullptr;
        if (mate) {
            m_player.m_passTarget = mate;
            const Vector3 way = MatchUtils::HorizonalNormalized(mate->position(), from);
            const Number speed = MatchUtils::Horizontal(velocity).magnitude();
            // Only the direction along the floor changes. A velocity of (3, 2, 4) has a floor
            // speed of 5, so with the team-mate along x it becomes (5, 2, 0).
            velocity = {way.x * speed, velocity.y, way.z * speed};
        }
    }
    const Vector3 preset = m_match.AdjustBlockPresetPosition(&m_player);
    // A preset of exactly zero leaves the velocity alone. Any other preset replaces it, including
    // the direction towards a team-mate chosen above, though m_passTarget stays set.
    if (!m_success || preset == Vector3::zero) return;
    constexpr Number kGravity = Number::Parts(0, 980);
    const Number time = Math::Sqrt(Number::two * from.y / kGravity);
    velocity = MatchUtils::HorizonalNormalized(preset, from) * (MatchUtils::HorizonalDistance(from, preset) / time);
}

void PlayerState_Block::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    if (m_time <= eventBlockTime || eventHandled) return;
    // Set before the call, because _OnBlock() can switch this player to another state. The block
    // is then carried out no more than once for each entry.
    eventHandled = true;
    _OnBlock();
}

void PlayerState_Block::_OnBlock() {
    m_player.animMgr->SetSpeed(m_curAction, Number::one);
    UBasketball* ball = m_match.mCurScene->mBall();
    // Looked up again, because time has passed since the jump. If there is no shooter any more, or
    // the ball has gone in, even a block that was won has no effect.
    Player* attacker = BlockHelper::ShooterOf(ball);
    if (!attacker || ball->m_bGoal) return;
    if (m_bFailDown) {
        m_stateMachine.SetState(State::eFallGround);
    } else if (m_success) {
        m_speed = m_speed * Number::Parts(0, 100);
        // The ball comes first, so whoever holds it has dropped it before the attacker is moved to
        // another state.
        HitBall(*ball);
        HitAttacker(*attacker);
    }
}

// Takes the ball from its owner, if it still has one, and then either hands it to the blocker or
// sends it off with the stored position and velocity. A catching skill returns early and never
// uses the stored values.
void PlayerState_Block::HitBall(UBasketball& ball) {
    PlayerActionEventHandler& events = *m_player.eventHandler;
    m_blockAndGrabBall = CatchesBall(m_curExecSkill->skill->id);
    events.NotifyAllListeners(AnimEvent::eBlock);
    if (ball.m_owner()) ball.m_owner()->DropBall();
    if (m_blockAndGrabBall) {
        m_player.GrabBall(&ball, false);
        events.NotifyAllListeners(AnimEvent::ePickupBall);
        ball.NotifyOnBlock(&m_player);
        return;
    }
    ball.set_initPos(m_loseBallContext.vInitPos);
    ball.set_initVel(m_loseBallContext.vInitVel);
    ball.m_bBlockSuccess = true;
    ball.OnBlock(&m_player);
}

void PlayerState_Block::HitAttacker(Player& attacker) {
    static const Name kAntiBlock{"anti_block"};
    const PlayerStateType state = attacker.m_StateMachine->curStateType();
    if (state == State::eDunk || state == State::aAlleyoopDunk) {
        attacker.m_StateMachine->SetState(State::eFallGround);
    } else if (state == State::eLayup || state == State::eShoot || state == State::eStand) {
        bool isDown = false;
        if (m_player.HasSkill(KNOCKS_DOWN)) {
            const Number block = AttrOf(m_player, AttrSymbol::block);
            // The blocker's share of both values: 90 against 60 gives 90 / 150, a chance of 0.6.
            // Without the skill no number is drawn, and the attacker is blocked but stays up.
            const Number rate = block / (block + AttrOf(attacker, kAntiBlock, SkillAddition::anti_block));
            isDown = rate > m_match.m_random->value();
        }
        attacker.m_StateMachine->SetState(isDown ? State::eFallGround : State::eBlocked);
    }
}

void PlayerState_Block::OnExit() {
    PlayerState_Skill::OnExit();
    // Only the two outcome flags are cleared. The fail reason, the contact point and the catch
    // flag remain until the next entry, so ballPosOnBlock() and BlockAndGrabBall() still describe
    // this block after it ends.
    m_success = false;
    m_bFailDown = false;
}

}  // namespace hc
