#include "matchcore/ai/BallStates.h"

#include <utility>

#include "base/Debug.h"
#include "matchcore/actions/CrossOver.h"
#include "matchcore/actions/Pickup.h"
#include "matchcore/actions/ReboundHelper.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/ai/OffenseStates.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/players/Stamina.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using core::PositionType;
using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

// Skills that computer players choose by id.
enum SkillId : uint32_t {
    DRIFT_SHOT = 3000,
    BACK_SHOT = 3001,
    WING_CROSSOVER = 6500,
    POWER_CROSSOVER = 6501,
    LINE_CROSSOVER = 6502,
    CROSSOVER = 7250,
    FAKE_CROSSOVER = 7251,
    TIGHT_CROSSOVER = 7252,
};

// Ids of skills' actions. A crossover has two: the one named here is for a defender on the player's right, the next id
// for a defender on his left.
enum ActionId : uint32_t {
    DRIFT_LEFT = 30000,
    DRIFT_RIGHT = 30001,
    WING_CROSSOVER_ACTION = 65000,
    POWER_CROSSOVER_ACTION = 65010,
    LINE_CROSSOVER_ACTION = 65020,
    CROSSOVER_ACTION = 72500,
    TIGHT_CROSSOVER_ACTION = 72502,
    DRIVE_LEFT = 74001,
    DRIVE_RIGHT = 74003,
};

enum class Side : uint32_t { Right, Left };

// Returns the side on which the player sees his nearest defender. He misjudges the defender's angle by a random
// percentage, which is at most devAngleDefender.
std::optional<Side> SeeDefender(const AISystem& brain) {
    const Number deviation = brain.AI.devAngleDefender;
    const Number error = brain.m_curMatch.m_random->Range(-deviation, deviation);
    const Player& player = brain.m_player;
    const Player* defender = player.GetNearestDefender();
    if (!defender) return std::nullopt;
    const Vector3 direction = MatchUtils::HorizonalNormalized(defender->position(), player.position());
    const Number angle = Vector3::FromToAngle(direction, player.right()) * (Number::one + error);
    return angle < Math::QTR_CIRCLE ? Side::Right : Side::Left;
}

}  // namespace

// ------------------------------------------------------------------------------------------------------------- AI_Init

void AI_Init::OnEnter(AIState* lastState) {
    m_player.set_m_dir(-1);
}

void AI_Init::Update(Number fDeltaTime) {
    if (m_player.m_enableAction() || m_player.m_enableMovement) m_system.SetTransaction(Type::eIdle);
}

// ------------------------------------------------------------------------------------------------------------- AI_Idle

void AI_Idle::OnEnter(AIState* lastState) {
    m_player.set_m_dir(-1);
    if (lastState && lastState->m_eType == Type::eRebound) makePolicyImmediately = true;
}

void AI_Idle::OnTick() {
    const UBasketball* ball = m_ball();
    if (!ball) return;
    const bool inTakeOver = InIdleTakeOver();
    if (!inTakeOver && m_player.m_bWithBall() && m_system.IsFinalTime() && !m_match.m_ruler->m_bToCheckBall) {
        AIUtils::AttackByPosition(m_player, AISystem::DEFAULT_ODDS);
        return;
    }

    const BallState ballState = ball->m_ballState();
    if (!ball->m_owner() && ballState != BallState::eUseBall_Pass && ballState != BallState::eUseBall_Alleyoop) {
        if (AIUtils::ShouldTraceBall(ball, m_player)) {
            m_system.SetTransaction(Type::eTraceBall);
        } else if (m_match.curState() != MatchStateType::eTipOff) {
            m_system.SetTransaction(Type::ePositioning);
        }
    } else if (inTakeOver || !PlayerIsIn(State::eHold)) {
        if (m_player.m_team->m_role != MatchRole::eOffense) {
            m_system.SetTransaction(Type::eDefense);
            return;
        }
        auto* positioning = m_system.GetState<AI_Positioning>(Type::ePositioning);
        if (positioning && std::exchange(makePolicyImmediately, false)) positioning->makePolicyImmediately = true;
        m_system.SetTransaction(positioning);
    } else if (!m_player.m_bMovedWithBall) {
        m_system.SetTransaction(Type::ePositioning);
    } else {
        ChooseAttack();
    }
}

// Proposes a shot, a pump fake or a pass. The player has already dribbled and stopped, so he can't dribble again.
void AI_Idle::ChooseAttack() {
    constexpr Number kFakeInterval = Number::Parts(1, 800);
    if (!m_player.IsDefended()) {
        AIUtils::AttackByPosition(m_player, AISystem::DEFAULT_ODDS);
        return;
    }
    AIUtils::AttackByPosition(m_player, Number::FromInt(15));
    auto* fake = m_system.GetState<AI_FakeShoot>(Type::eFakeShoot);
    if (fake &&
        Number::FromInt(m_match.curGameUpdateID - fake->lastGameUpdateID) * m_match.deltaTime >= kFakeInterval) {
        m_system.SetTransaction(fake, Number::FromInt(10));
    }
    Player* receiver = AIUtils::GetMostPriorPassTarget(AIUtils::TeamMatesOf(m_player), m_player);
    if (receiver) AI_Pass::Propose(m_system, *receiver, Number::FromInt(75));
}

// -------------------------------------------------------------------------------------------------------- AI_CheckBall

// Whether he is exactly below the rim, where no direction leads away from the basket.
bool AI_CheckBall::IsBelowTheRim() const {
    return m_player.dirToBasket == Vector3::zero;
}

// Returns a point outside the three-point line, straight away from the basket. If the player is behind the basket, the
// point is to its left or right instead.
Vector3 AI_CheckBall::GetMoveTarget() const {
    Vector3 wayOut = IsBelowTheRim() ? Vector3::back : -m_player.dirToBasket;
    if (wayOut.z > Number::zero) wayOut = m_player.position().x > Number::zero ? Vector3::right : Vector3::left;
    return m_basket.m_vShootTarget() + wayOut * (m_match.mCurScene->mGround->m3PointBaseLine + Number::one);
}

void AI_CheckBall::OnEnter(AIState* lastState) {
    m_system.standstill.Restart();
    PlayerTryMoveToTarget(GetMoveTarget());
}

void AI_CheckBall::Update(Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    OnUpdate(fDeltaTime);
}

void AI_CheckBall::OnUpdate(Number fDeltaTime) {
    if (PlayerIsIn(State::eHold) && m_player.m_bMovedWithBall) {
        m_system.SetTransaction(Type::ePass);
    } else if (m_player.m_bWithBall() && m_match.m_ruler->m_bToCheckBall) {
        TakeBallOut();
    } else {
        m_system.SetTransaction(Type::eIdle, Number::FromInt(20));
        m_system.SetTransaction(Type::ePositioning, Number::FromInt(80));
    }
}

void AI_CheckBall::TakeBallOut() {
    for (Player* mate : AIUtils::TeamMatesOf(m_player)) {
        if (mate->area != core::Area::eFar || !mate->m_StateMachine->IsIn(State::eRequireBall)) continue;
        AI_Pass::Propose(m_system, *mate, AISystem::CERTAIN_PASS_ODDS);
        return;
    }
    const Player* defender = m_player.m_defenseTarget;
    // Behind the basket, a step round his defender leads off the court, and he would run against the baseline for ever.
    // So if he makes no progress for two seconds, he goes straight to the usual target.
    const bool isPinned = m_system.standstill.HasLasted(Number::two);
    if (!defender || defender->m_AOD->m_zone() == AOD::Zone::eInvalid || isPinned || IsBelowTheRim()) {
        PlayerTryMoveToTarget(GetMoveTarget());
        return;
    }
    const Vector3 wayOut = -m_player.dirToBasket;
    const auto turn = TurnAwayFrom(Vector3::FromToAngle(wayOut, m_player.GetDirToOther(defender)));
    if (!turn) return;
    const Vector3 sideStep = IM::Quaternion::AngleAxis(*turn, Vector3::up) * wayOut;
    PlayerTryMoveToTarget(m_player.position() + sideStep * Number::two);
}

std::optional<Number> AI_CheckBall::TurnAwayFrom(Number defenderAngle) {
    constexpr Number kTurn = Number::FromInt(40);
    if (defenderAngle < Math::QTR_CIRCLE) return -kTurn;
    if (defenderAngle > Math::CIRCLE - Math::QTR_CIRCLE && defenderAngle < Math::CIRCLE) return kTurn;
    return std::nullopt;
}

// -------------------------------------------------------------------------------------------------------- AI_TraceBall

AI_TraceBall::AI_TraceBall(AISystem& system)
    : AIState(system, Type::eTraceBall)
    , timerRebound(
          Number::one, [this] { OnTimerRebound(); }, 1) {
    timerRebound.stop = true;
}

void AI_TraceBall::OnEnter(AIState* lastState) {
    avoidBoxout = false;
    timerRebound.stop = true;
}

void AI_TraceBall::Update(Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    const UBasketball* ball = m_ball();
    if (!ball || ball->m_owner()) {
        m_system.SetTransaction(Type::eIdle);
    } else {
        const bool isReachable = timerRebound.stop && ReboundHelper::InReboundRange(m_player, nullptr, State::eRebound);
        if (isReachable && PlanRebound(*ball)) return;
        Chase(*ball);
    }
    timerRebound.Update(fDeltaTime);
}

// Starts a timer for his jump, so that he meets the falling ball at the height that suits his position. Returns false
// if the ball seems too low for a jump. Draws a random number in both cases.
bool AI_TraceBall::PlanRebound(const UBasketball& ball) {
    const ReboundAttrConfig::ReboundAttr* attr = m_match.tables->rebounds.GetReboundAttr(m_player.m_position);
    if (!attr) {
        Debug::LogError("Rebound height config error.");
        return false;
    }
    const Number error = m_system.AI.devBallHeight * m_match.m_random->value();
    const Number height = ball.position().y * (Number::one - error);
    if (height < attr->minHeight) return false;

    const Number meetingHeight =
        AIUtils::GetNPCReboundBallHeight(attr->maxHeight, height, attr->reboundHeightScale, attr->ballHeightScale);
    Number rising;
    Number falling;
    ball.CompleteLastCurve().GetTimeByHeight(meetingHeight, rising, falling);
    if (falling < -Number::deviation) Debug::Log("Ball fly time error.");
    timerRebound.SetTimer(Math::Max(Number::zero, falling - ball.m_fTime - AIUtils::TimeOfReach(m_player)));
    timerRebound.stop = false;
    return true;
}

void AI_TraceBall::OnTimerRebound() {
    if (PlayerAccepts(Command::Rebound)) m_system.SetTransaction(Type::eRebound);
}

void AI_TraceBall::Chase(const UBasketball& ball) {
    constexpr Number kNearEnough = Number::Parts(0, 300);
    const Vector3& position = m_player.position();
    if (ball.m_ballState() == BallState::eLoseBall) {
        if (!disableBodyThrowCatch && AIUtils::IsGuard(m_player.m_position) && ball.position().y <= Number::one &&
            MatchUtils::HorizonalDistance(ball.position(), position) <
                PlayerState_BodyThrowCatch::GetMaxDistance(m_player)) {
            m_system.SetTransaction(Type::eBodyThrowCatch);
        }
        if (PlayerIsIn(State::eBoxoutKnocked) && ball.curVel == Vector3::zero) AvoidBoxout(ball);
    }
    if (avoidBoxout) {
        PlayerTryMoveToTarget(avoidBoxoutTarget);
        return;
    }
    const bool isShot = ball.m_ballState() == BallState::eUseBall_Shoot;
    const Vector3& target = isShot ? m_basket.m_vShootTarget() : ball.position();
    if (MatchUtils::HorizonalDistance(target, position) > kNearEnough) PlayerTryMoveToTarget(target);
}

// Plans one step aside, off the line between the ball and the opponent who keeps him away from it.
void AI_TraceBall::AvoidBoxout(const UBasketball& ball) {
    const Player* blocker = m_player.GetNearestDefender();
    if (!blocker) return;
    const Vector3 toBall = MatchUtils::HorizonalNormalized(ball.position(), blocker->position());
    const Vector3 toPlayer = MatchUtils::HorizonalNormalized(m_player.position(), blocker->position());
    const bool isLeft = Vector3::Cross(toBall, toPlayer).y < Number::zero;
    avoidBoxoutTarget = m_player.position() + Vector3::Cross(toBall, isLeft ? Vector3::up : Vector3::down);
    m_match.mCurScene->mGround->BoundInZone(avoidBoxoutTarget);
    avoidBoxout = true;
}

// ------------------------------------------------------------------------------------------------------------ AI_Shoot

namespace {

// A shot that avoids a close rival: away from a rival beside the player, or backwards from a rival in front of him. If
// `skill` is 0, any shot will do. `stick` is the stick direction that the skill requires: without it, SkillSystem
// doesn't find the skill.
struct Shot {
    uint32_t skill = 0;
    uint32_t action = 0;
    EDirection stick = EDirection::eNone;
};

Shot ShotPastRival(const Player& player) {
    constexpr Number MIN_DIST = Number::Parts(0, 800), MAX_DIST = Number::Parts(1, 500),
                     COSINE_30 = Number::Parts(0, 866);
    if (!player.m_defenseTarget) return {};
    for (const Player* rival : *player.m_defenseTarget->m_team) {
        const Number dist = player.GetDistToOther(rival);
        if (dist < MIN_DIST || dist > MAX_DIST) continue;
        const Vector3& direction = player.GetDirToOther(rival);
        if (Vector3::Dot(player.dirToBasket, direction) >= COSINE_30) {
            Debug::Log("AIShoot, back shoot.");
            return {BACK_SHOT, 0, EDirection::eBack};
        }
        const bool isRivalRight = Vector3::Cross(player.dirToBasket, direction).y >= Number::zero;
        Debug::Log(isRivalRight ? "AIShoot, left drift shoot." : "AIShoot, right drift shoot.");
        return isRivalRight ? Shot{DRIFT_SHOT, DRIFT_LEFT, EDirection::eLeft}
                            : Shot{DRIFT_SHOT, DRIFT_RIGHT, EDirection::eRight};
    }
    return {};
}

}  // namespace

void AI_Shoot::OnEnter(AIState* lastState) {
    if (!m_player.m_bWithBall()) return;
    const Shot shot = ShotPastRival(m_player);
    SkillInstance* skill = m_player.m_skillSystem->GetValidSkillInMatch(
        Command::Shoot, shot.stick,
        [id = shot.skill](const SkillInstance& candidate) { return id == 0 || candidate.skill->id == id; });
    if (skill && shot.action != 0) skill->set_curActionId(shot.action);
    if (!skill && shot.skill != 0) {
        Debug::Log("AIShoot, get shoot skill without filter.");
        skill = m_player.m_skillSystem->GetValidSkillInMatch(Command::Shoot, EDirection::eNone);
    }
    if (skill) {
        Debug::LogFormat("AI_Shoot, {0} {1} {2}", m_player, skill->skill->id, skill->skill->nameKey());
    } else {
        WarnNoSkill(Command::Shoot);
    }
    m_player.m_toSkillInstance = skill;
    m_player.m_bForceShoot = true;
}

void AI_Shoot::Update(Number fDeltaTime) {
    if (!PlayerIsIn(State::eShoot) && !PlayerIsIn(State::ePrepareToShoot)) m_system.SetTransaction(Type::eIdle);
}

void AI_Shoot::OnExit() {
    m_player.m_toSkillInstance = nullptr;
}

void AI_FakeShoot::OnEnter(AIState* lastState) {
    AI_Shoot::OnEnter(lastState);
    m_player.m_bForceShoot = false;
    lastGameUpdateID = m_match.curGameUpdateID;
}

// -------------------------------------------------------------------------------------------------------- AI_CrossOver

// Chooses a crossover that suits his position and the room that he has; nullopt if there is nobody to get past.
std::optional<AI_CrossOver::Move> AI_CrossOver::ChooseMove() {
    const PlayGround& ground = *m_match.mCurScene->mGround;
    const PositionType position = m_player.m_position;
    const Number toBaseline = ground.mHalfSize.y - m_player.position().z;
    if (position == PositionType::PT_SG && toBaseline > Number::two) {
        const Number toLine = ground.GetDistTo3PTLine(m_player.position().xz());
        if (toLine > Number::zero && toLine < Number::Parts(0, 700)) {
            const bool isFirst = m_match.m_random->value() < Number::half;
            return Move{LINE_CROSSOVER, LINE_CROSSOVER_ACTION + (isFirst ? 0u : 1u)};
        }
    }
    const std::optional<Side> seen = SeeDefender(m_system);
    if (!seen) return std::nullopt;
    const auto side = static_cast<uint32_t>(*seen);
    const bool isTight = m_player.m_AOD->GetStateByPlayer(m_player.GetNearestDefender()) == AOD::Zone::eBest;
    if (isTight || position == PositionType::PT_SG) {
        return position == PositionType::PT_C ? Move{POWER_CROSSOVER, POWER_CROSSOVER_ACTION + side}
                                              : Move{TIGHT_CROSSOVER, TIGHT_CROSSOVER_ACTION + side};
    }
    if (toBaseline > Number::one) {
        return position == PositionType::PT_SF ? Move{WING_CROSSOVER, WING_CROSSOVER_ACTION + side}
                                               : Move{CROSSOVER, CROSSOVER_ACTION + side};
    }
    return Move{};
}

void AI_CrossOver::OnEnter(AIState* lastState) {
    std::optional<Move> move = ChooseMove();
    if (!move) return;
    SkillInstance* skill = m_player.m_skillSystem->GetValidSkillInMatch(
        Command::CrossOver, EDirection::eNone, [id = move->skill](const SkillInstance& candidate) {
            return (id == 0 || candidate.skill->id == id) && candidate.skill->id != FAKE_CROSSOVER;
        });
    if (!skill && move->skill != 0) {
        // He lacks the chosen crossover, so any other will do. It leads towards the middle of the court.
        skill = m_player.m_skillSystem->GetValidSkillInMatch(Command::CrossOver, EDirection::eNone);
        const uint32_t side = m_player.position().x > Number::zero ? 0 : 1;
        const uint32_t id = skill ? skill->skill->id : 0;
        if (id == TIGHT_CROSSOVER) move->action = TIGHT_CROSSOVER_ACTION + side;
        if (id == CROSSOVER) move->action = CROSSOVER_ACTION + side;
        if (id == LINE_CROSSOVER) move->action = LINE_CROSSOVER_ACTION + side;
    }
    m_player.m_toSkillInstance = skill;
    if (!skill) {
        WarnNoSkill(Command::CrossOver);
        return;
    }
    if (skill->skill->id == FAKE_CROSSOVER) {
        Debug::LogErrorFormat("Fake cross over can't be casted by AI, expected skill: {0} player:{1}", move->skill,
                              m_player.m_id());
    }
    if (move->action != 0) skill->set_curActionId(move->action);
}

void AI_CrossOver::Update(Number fDeltaTime) {
    if (PlayerIsIn(State::eCrossOver)) return;
    const auto* crossOver = m_player.m_StateMachine->GetState<PlayerState_CrossOver>(State::eCrossOver);
    if (crossOver && crossOver->crossed) {
        GoOn();
    } else if (!PlayerIsIn(State::eKnocked) && !GiveUpBall()) {
        m_system.SetTransaction(Type::ePositioning);
    }
}

// Decides what follows when he is past his opponent: sometimes he goes straight to the rim, otherwise he crosses over
// again if that looks easy.
void AI_CrossOver::GoOn() {
    constexpr Number kStraightRate = Number::Parts(0, 300);
    const Number value = m_match.m_random->value();
    if (value < kStraightRate) {
        if (auto* positioning = m_system.GetState<AI_Positioning>(Type::ePositioning)) positioning->unreasonable = true;
        Debug::Log("Attack unreasonable.");
    } else if (CanCrossAgain()) {
        m_system.SetTransaction(Type::eCrossOver, AISystem::DEFAULT_ODDS, true);
        return;
    }
    m_system.SetTransaction(Type::ePositioning);
}

bool AI_CrossOver::CanCrossAgain() const {
    constexpr Number kEasyRate = Number::Parts(0, 600);
    const Player* defender = m_player.GetDefender();
    if (!defender) return false;
    const SkillInstance* cross = m_player.m_skillSystem->GetFirstBasicSkill(Command::CrossOver);
    const SkillLevel* level = cross ? cross->skill->GetSkillLevel(1) : nullptr;
    return level && m_player.m_stamina->m_curStamina >= Number::FromInt(level->stama) &&
           PlayerState_CrossOver::CalcCrossRate(m_player, *defender) > kEasyRate;
}

// Proposes a pass if he will hardly ever beat his defender.
bool AI_CrossOver::GiveUpBall() {
    constexpr Number kHopelessRate = Number::Parts(0, 200);
    if (!PlayerIsIn(State::eStand) && !PlayerIsIn(State::eHold) && !PlayerIsIn(State::eRun) &&
        !PlayerIsIn(State::eRush)) {
        return false;
    }
    const Player* defender = m_player.GetDefender();
    if (!defender || PlayerState_CrossOver::CalcCrossRate(m_player, *defender) >= kHopelessRate) return false;
    Player* receiver = AIUtils::GetMostPriorPassTarget(AIUtils::TeamMatesOf(m_player), m_player);
    if (!receiver) return false;
    AI_Pass::Propose(m_system, *receiver, AISystem::DEFAULT_ODDS, true);
    return true;
}

void AI_CrossOver::OnExit() {
    m_player.m_toSkillInstance = nullptr;
}

// ------------------------------------------------------------------------------------------------------------ AI_CutIn

void AI_CutIn::OnEnter(AIState* lastState) {
    m_lastState = lastState;
    SkillInstance* skill = RequestSkill(Command::CutIn);
    if (!skill) {
        WarnNoSkill(Command::CutIn);
        return;
    }
    // He runs past his defender on the free side. At the baseline he runs towards the middle, where there is more
    // space.
    const bool isAtBaseline = m_player.position().z >= m_match.mCurScene->mGround->mHalfSize.y - Number::one;
    const Side outside = m_player.position().x > Number::zero ? Side::Right : Side::Left;
    const std::optional<Side> blocked = isAtBaseline ? outside : SeeDefender(m_system);
    if (blocked) {
        skill->set_curActionId(*blocked == Side::Right ? DRIVE_LEFT : DRIVE_RIGHT);
    } else {
        m_player.m_toSkillInstance = nullptr;  // there is no defender to get past
    }
}

void AI_CutIn::Update(Number fDeltaTime) {
    if (!PlayerIsIn(State::eCutIn)) m_system.SetTransaction(m_lastState);
}

void AI_CutIn::OnExit() {
    m_player.m_toSkillInstance = nullptr;
}

// ------------------------------------------------------------------------------------------------------------- AI_Pass

AI_Pass::AI_Pass(AISystem& system)
    : AIState(system, Type::ePass)
    , _passRate1(m_match.tables->common.GetNumber("g3V3passrand1"))
    , _passRate2(m_match.tables->common.GetNumber("g3V3passrand2")) {}

void AI_Pass::Propose(AISystem& system, Player& receiver, Number odds, bool bForce) {
    auto* pass = system.GetState<AI_Pass>(Type::ePass);
    if (!pass) return;
    pass->m_toPass = &receiver;
    system.SetTransaction(pass, odds, bForce);
}

void AI_Pass::OnEnter(AIState* lastState) {
    m_passGuaderTime = Number::zero;
    _PassBall();
}

void AI_Pass::_PassBall() {
    PreferPerson();
    if (!m_toPass) m_toPass = ChooseReceiver();
    m_player.m_passTarget = m_toPass;
    noPassSkill = true;
    m_player.m_toSkillInstance = nullptr;
    if (!m_toPass) return;
    const EDirection direction =
        InputDispatcher::GetMoveDirection(m_player.forward(), m_player.GetDirToOther(m_toPass));
    Debug::LogFormat("AI_Pass, player:{0} {3} target:{1} {4} dir:{2}", m_player, *m_toPass, direction,
                     m_player.position(), m_toPass->position());
    noPassSkill = !RequestSkill(Command::Pass, direction);
    if (noPassSkill) WarnNoSkill(Command::Pass);
}

// Often makes the person on the team the receiver, so that he enjoys a match among computer players. After two such
// passes it skips him once, and the usual rules choose the receiver.
void AI_Pass::PreferPerson() {
    constexpr uint32_t kNewcomerRaces = 2;
    constexpr int32_t kMostInARow = 2;
    const core::LeagueType league = m_match.leagueType();
    if (m_match.isPVP() || (league != core::LeagueType::LT_QUALIFYING && league != core::LeagueType::LT_REGULAR))
        return;
    Player* person = m_player.m_team->GetFirstRealMember();
    if (!person) return;
    const Number value = m_match.m_random->value();
    const bool isNewcomer = person->accountInfo.race_times <= kNewcomerRaces;
    if (value > (isNewcomer ? _passRate1 : _passRate2) || person == &m_player) return;
    if (passMainTimes < kMostInARow || m_toPass == person) {
        m_toPass = person;
        ++passMainTimes;
    } else {
        passMainTimes = 0;
    }
}

// A user can have several players in a team, and controls one of them at a time. If this player's user controls a
// team-mate who calls for the ball, returns that team-mate. Otherwise chooses as usual.
Player* AI_Pass::ChooseReceiver() const {
    Player* mainRole = m_match.GetMainRole(m_player.m_roleInfo.acc_id);
    const bool isCalling = mainRole && mainRole != &m_player && mainRole->m_team == m_player.m_team &&
                           mainRole->m_StateMachine->IsIn(State::eRequireBall);
    return isCalling ? mainRole : AIUtils::ChoosePassTarget(m_player);
}

void AI_Pass::Update(Number fDeltaTime) {
    m_passGuaderTime += fDeltaTime;
    if (m_passGuaderTime > Number::one) {
        // After a second the pass still isn't over, probably because it never began. So he enters this state again, and
        // chooses a new receiver.
        m_system.SetTransaction(Type::ePass, AISystem::DEFAULT_ODDS, true);
    } else if ((!m_player.m_bWithBall() || noPassSkill) && !PlayerIsIn(State::ePass)) {
        m_system.SetTransaction(Type::eIdle);
    }
}

void AI_Pass::OnExit() {
    m_toPass = nullptr;
    m_player.m_toSkillInstance = nullptr;
}

}  // namespace hc
