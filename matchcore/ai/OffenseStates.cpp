#include "matchcore/ai/OffenseStates.h"

#include <utility>

#include "base/Debug.h"
#include "matchcore/actions/Screens.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/ai/BallStates.h"
#include "matchcore/ai/RoadPathManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/Stamina.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using core::Area;
using core::PositionType;
using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

constexpr Number SAME_PLACE = Number::Parts(0, 100);
constexpr Number MAX_STILL_TIME = Number::one;

}  // namespace

// ------------------------------------------------------------------------------------------------------ AI_Positioning

AI_Positioning::AI_Positioning(AISystem& system)
    : AIState(system, Type::ePositioning), m_sectorLabel(Format("{0}_ToSector", m_player.m_id())) {}

void AI_Positioning::OnEnter(AIState* lastState) {
    iscollided = false;
    arriveFirstTarget = std::exchange(makePolicyImmediately, false);
    const bool isFree = m_player.area == Area::eNear || !IsDefended();
    if (m_player.m_bWithBall() && isFree && !InIdleTakeOver() && AIUtils::InAttackableDistance(m_player)) {
        arriveFirstTarget = true;  // he can shoot well from here, so he decides immediately
    } else {
        PlayerTryMoveToTarget(ChooseTarget());
    }
    lastPosition = Vector3::zero;
    unreasonable = positionForPR = false;
    stillTime = Number::zero;
}

bool AI_Positioning::IsDefended() const {
    return m_player.IsDefended(m_system.AI.devAngleAttacker, m_system.AI.devDistAOD);
}

void AI_Positioning::Update(Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    if (m_player.m_team->m_role != MatchRole::eOffense) {
        m_system.SetTransaction(Type::eDefense);
        return;
    }
    if (MatchUtils::HorizonalDistance(m_moveTarget(), m_player.position()) < SAME_PLACE) {
        arriveFirstTarget = true;
        OnTick();
        if (!m_player.m_bWithBall()) GoToNextSector();
    }
    WatchStandingStill(fDeltaTime);
    if (m_player.m_bWithBall() != lastWithBall) arriveFirstTarget = true;
    lastWithBall = m_player.m_bWithBall();
}

// Chooses another target if he has stood still, or run on the spot, for more than a second.
void AI_Positioning::WatchStandingStill(Number fDeltaTime) {
    const Vector3 way = m_player.position() - std::exchange(lastPosition, m_player.position());
    const bool isMoving = Math::Abs(way.x) >= SAME_PLACE || Math::Abs(way.z) >= SAME_PLACE;
    const bool isOnFoot = PlayerIsIn(State::eRun) || PlayerIsIn(State::eRush) || PlayerIsIn(State::eStand);
    if (isMoving || !isOnFoot || m_match.curState() != MatchStateType::ePlaying) {
        stillTime = Number::zero;
        return;
    }
    stillTime += fDeltaTime;
    if (stillTime > MAX_STILL_TIME) m_system.SetTransaction(Type::ePositioning, AISystem::DEFAULT_ODDS, true);
}

void AI_Positioning::OnPlayerCollided(Player* colPlayer) {
    if (colPlayer->m_team->m_role == m_player.m_team->m_role || unreasonable) return;
    arriveFirstTarget = iscollided = true;
    OnTick();
}

// ---- choosing a target

Vector3 AI_Positioning::ChooseTarget() {
    const bool isWithBall = m_player.m_bWithBall();
    if (isWithBall && (InIdleTakeOver() || stillTime > MAX_STILL_TIME) && IsDefended())
        return GetPositionWithBall(true);
    const UBasketball* ball = m_ball();
    if (positionForPR && ball && ball->m_owner()) return GetPositionForPickAndRoll(*ball->m_owner());
    if (unreasonable) return MatchUtils::Horizontal(m_basket.m_vShootTarget());
    return isWithBall ? GetPositionWithBall(false) : GetPositionWithOutBall();
}

// Returns the end of a short dribble past his defender, on the open side. With `moveHori`, he dribbles across the court
// instead. If the dribble would end off the court, he dribbles to the other side.
Vector3 AI_Positioning::GetPositionWithBall(bool moveHori) {
    constexpr Number kMargin = Number::Parts(0, 300);
    const Vector3& toBasket = m_player.dirToBasket;
    const Player* defender = m_player.m_defenseTarget;
    if (!defender) return m_player.position();
    Number angle = Math::QTR_CIRCLE;
    if (!moveHori) {
        angle = m_match.m_random->Range(Number::FromInt(15), Number::FromInt(40));
        if (defender->dirToBasket.x <= toBasket.x) angle = -angle;
    }
    const auto stepTo = [&](Number turn) {
        return m_player.position() + IM::Quaternion::AngleAxis(turn, Vector3::up) * toBasket * Number::two;
    };
    const Vector3 target = stepTo(angle);
    const PlayGround& ground = *m_match.mCurScene->mGround;
    const bool isOnCourt = target.z <= m_basket.m_vShootTarget().z && target.z >= ground.mCenter.z + kMargin &&
                           Math::Abs(target.x) <= ground.mHalfSize.x - kMargin;
    return isOnCourt ? target : stepTo(-angle);
}

Vector3 AI_Positioning::GetPositionForPickAndRoll(const Player& ballOwner) const {
    constexpr Number kShare = Number::Parts(0, 300);
    const Player* defender = ballOwner.m_defenseTarget;
    if (!defender) return m_player.position();
    return m_player.position() + (defender->position() - m_player.position()) * kShare;
}

// Returns where a player without the ball goes: to the centre of a random sector that suits his playing position, on
// the side of the basket where he stands. The direction to the sector is measured from the middle of the centre line,
// not from the player. If he faces away from that direction, returns his own position at first.
Vector3 AI_Positioning::GetPositionWithOutBall() {
    RoadPathManager& sectors = *m_match.m_RoadPathManager;
    IM::Random& random = *m_match.m_random;
    const RoadPathSectorArea& favored = sectors.FavorSectors(m_player.m_position);
    const int32_t middle = favored.range.x / 2;
    const bool isRight = (m_player.position() - m_system.m_rim).normalized().x > Number::zero;
    const int32_t column = isRight ? random.Range(0, middle) : random.Range(middle, favored.range.x);
    const int32_t ring = favored.start.y + random.Range(0, favored.range.y);
    int32_t index = column + sectors.m_angleNum() * ring;
    if (index >= sectors.SectorCount()) {
        Debug::LogErrorFormat("pnk--sectorIdx out range {0}, {1}", index, sectors.SectorCount());
        index = sectors.SectorCount() - 1;
    }

    const RoadPathSector& base = sectors.m_Sectors[static_cast<size_t>(index)];
    const RoadPathSector* sector = FindSectorNear(base);
    if (!sector) {
        Debug::LogFormat("AI_Positioning, sector({4}). ID:{0} SectorIdx:{1} Center:{2} Dev:{3}", m_player.m_id(), index,
                         base.center, m_system.AI.devFavArea, -1);
        sector = &base;
    }
    sectors.AddDrawSector(m_sectorLabel, *sector);
    const Vector3 center = sector->center.x0z();
    // He doesn't turn round for a target until he has stood still for this long. Without this limit, a player who faces
    // away from every sector would stay there for ever.
    constexpr Number kPatience = Number::FromInt(15);
    const bool isAhead = Vector3::Dot(m_player.forward(), center.normalized()) > Number::zero;
    return isAhead || m_system.standstill.HasLasted(kPatience) ? center : m_player.position();
}

// Returns the sector of a random point near the centre of `base`. Next to the baseline every try can miss the court:
// then it returns nullptr, and the caller uses `base` itself.
const RoadPathSector* AI_Positioning::FindSectorNear(const RoadPathSector& base) {
    constexpr int kMostTries = 11;
    const RoadPathManager& sectors = *m_match.m_RoadPathManager;
    const Number deviation = m_system.AI.devFavArea;
    for (int i = 0; i < kMostTries; ++i) {
        const Number x = base.center.x + m_match.m_random->Range(-deviation, deviation);
        const Number z = base.center.y + m_match.m_random->Range(-deviation, deviation);
        const int32_t index = sectors.CalcSectorIdx({x, Number::zero, z});
        if (index != -1) return &sectors.m_Sectors[static_cast<size_t>(index)];
    }
    return nullptr;
}

// Sends him on from the sector that he has reached, so that there is room for others.
void AI_Positioning::GoToNextSector() {
    static const Name kTargetSector("targetSector");
    RoadPathManager& sectors = *m_match.m_RoadPathManager;
    const int32_t reached = sectors.CalcSectorIdx(m_moveTarget());
    const RoadPathSector& base =
        reached == -1
            ? sectors.m_Sectors.front()
            : sectors.Bounce(m_player, sectors.m_Sectors[static_cast<size_t>(reached)],
                             sectors.BounceSectors(m_player.m_position), m_basket.m_vShootTarget(), *m_match.m_random);
    const RoadPathSector* next = FindSectorNear(base);
    if (!next) {
        Debug::LogFormat("AI_Positioning, sector(-1). Name:{0} SectorIdx:{1} Center:{2} Dev:{3}", m_player.m_id(),
                         base.idx, base.center, m_system.AI.devFavArea);
        next = &base;
    }
    sectors.AddDrawSector(kTargetSector, *next);
    sectors.AddDrawSector(m_sectorLabel, *next);
    PlayerTryMoveToTarget(next->center.x0z());
    arriveFirstTarget = false;
}

// ---- choosing an action

void AI_Positioning::OnTick() {
    if (!m_player.m_bWithBall()) {
        HelpBallOwner();
        return;
    }
    const bool isHolding = PlayerIsIn(State::eHold);
    if (!isHolding && !PlayerIsIn(State::eStand) && !PlayerIsIn(State::eRun) && !PlayerIsIn(State::eRush)) return;
    if (m_match.m_ruler->m_bToCheckBall) {
        CheckBall();
    } else if (isHolding && (!arriveFirstTarget || (m_player.area != Area::eNear && IsDefended()))) {
        m_system.SetTransaction(Type::eIdle);
    } else {
        Offense();
    }
}

// Proposes how to take the ball out beyond the three-point line: by a pass if there is a receiver, otherwise on foot.
void AI_Positioning::CheckBall() {
    Player* receiver = nullptr;
    if (!InIdleTakeOver()) {
        if (Player* person = FindCallingPerson()) {
            AI_Pass::Propose(m_system, *person, AISystem::CERTAIN_PASS_ODDS);
            return;
        }
        receiver = AIUtils::ChoosePassTargetCheckBall(m_player);
    }
    if (receiver) {
        AI_Pass::Propose(m_system, *receiver);
    } else {
        m_system.SetTransaction(Type::eCheckBall);
    }
}

Player* AI_Positioning::FindCallingPerson() const {
    for (Player* mate : AIUtils::TeamMatesOf(m_player)) {
        if (!mate->isNPC() && mate->m_StateMachine->IsIn(State::eRequireBall)) return mate;
    }
    return nullptr;
}

void AI_Positioning::Offense() {
    if (unreasonable && m_player.CanLayup()) {
        m_system.SetTransaction(Type::eLayup);
        Debug::LogError("Unreasonable layup.");
        return;
    }
    const bool inTakeOver = InIdleTakeOver();
    Player* receiver = nullptr;
    if (!inTakeOver) {
        receiver = AIUtils::GetMostPriorPassTarget(m_player.m_team->members(), m_player);
        if (receiver == &m_player) receiver = nullptr;
        if (receiver && receiver->m_StateMachine->IsIn(State::eRequireBall)) {
            AI_Pass::Propose(m_system, *receiver, AISystem::CERTAIN_PASS_ODDS);
        }
    }
    // Everything else waits until he has reached a target or run into a rival.
    if (!arriveFirstTarget && !iscollided) return;
    iscollided = false;
    if (inTakeOver) {
        m_system.SetTransaction(Type::ePositioning, AISystem::DEFAULT_ODDS, true);
        return;
    }
    if (m_system.IsFinalTime()) {
        AIUtils::AttackByPosition(m_player, AISystem::DEFAULT_ODDS);
        return;
    }
    if (Player* person = FindCallingPerson()) {
        AI_Pass::Propose(m_system, *person, AISystem::CERTAIN_PASS_ODDS);
        return;
    }

    const bool canAttack = AIUtils::InAttackableDistance(m_player);
    const bool isDefended = IsDefended();
    if (canAttack) AIUtils::AttackByPosition(m_player, isDefended ? Number::FromInt(15) : AISystem::DEFAULT_ODDS);
    if (receiver && isDefended) AI_Pass::Propose(m_system, *receiver, Number::FromInt(30));
    if (m_player.area == Area::eNear) return;
    if (isDefended) CrossOver();
    if (!canAttack) m_system.SetTransaction(Type::ePositioning, Number::FromInt(50), true);
}

void AI_Positioning::CrossOver() {
    constexpr Number kStamina = Number::FromInt(57);
    const auto oddsOf = [](PositionType position) {
        switch (position) {
            case PositionType::PT_SF:
            case PositionType::PT_SG:
                return 130;
            case PositionType::PT_PG:
                return 80;
            default:
                return 0;
        }
    };
    if (m_player.m_stamina->m_curStamina >= kStamina) {
        m_system.SetTransaction(Type::eCrossOver, Number::FromInt(oddsOf(m_player.m_position)));
    }
    m_system.SetTransaction(Type::ePositioning, Number::FromInt(20), true);
    m_system.SetTransaction(Type::eFakeShoot, Number::FromInt(10));
}

// Proposes what to do without the ball: go for it when it is loose, set a screen for its holder, or move on.
void AI_Positioning::HelpBallOwner() {
    const UBasketball* ball = m_ball();
    if (arriveFirstTarget && ball && ball->m_owner()) ConsiderCutIn();
    if (AIUtils::ShouldTraceBall(ball, m_player)) {
        m_system.SetTransaction(Type::eIdle);
        return;
    }
    const ScreenChance chance = AIUtils::CanPickAndRoll(m_player);
    if (chance == ScreenChance::Near) {
        positionForPR = true;
        m_system.SetTransaction(Type::ePositioning, AISystem::DEFAULT_ODDS, true);
    } else if (chance == ScreenChance::InPosition && PlayerAccepts(Command::PickAndRoll)) {
        m_system.SetTransaction(Type::ePickAndRoll);
    } else {
        m_system.SetTransaction(Type::ePositioning, Number::FromInt(60));
        m_system.SetTransaction(Type::eIdle, Number::FromInt(40));
    }
}

// Proposes a cut past a close defender with a probability of 15%, unless the player is near the basket, where there is
// no room for it. Draws the random number before the other checks, so that the number of draws doesn't depend on them.
void AI_Positioning::ConsiderCutIn() {
    constexpr Number kChance = Number::Parts(0, 150);
    const bool isInTheMood = m_match.m_random->value() < kChance;
    const bool hasRoom = m_player.area == Area::eMiddle || m_player.area == Area::eFar;
    if (isInTheMood && hasRoom && IsDefended()) m_system.SetTransaction(Type::eCutIn);
}

// ------------------------------------------------------------------------------------------------------ AI_PickAndRoll

AI_PickAndRoll::AI_PickAndRoll(AISystem& system)
    : AIState(system, Type::ePickAndRoll), timer(Number::Parts(0, 300), [this] { OnTimer(); }) {}

void AI_PickAndRoll::CastSkill() {
    if (!RequestSkill(Command::PickAndRoll)) WarnNoSkill(Command::PickAndRoll);
}

void AI_PickAndRoll::OnEnter(AIState* lastState) {
    CastSkill();
}

// Repeats the request for the skill in every update, because the player stops screening when there is no request.
void AI_PickAndRoll::Update(Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    CastSkill();
    const auto* screen = dynamic_cast<const PlayerState_PickAndRoll*>(m_player.m_StateMachine->m_curState());
    if (m_player.m_bWithBall() || (screen && screen->m_bOnCollide)) Exit();
    timer.Update(fDeltaTime);
}

void AI_PickAndRoll::OnTimer() {
    if (AIUtils::CanPickAndRoll(m_player) != ScreenChance::InPosition) Exit();
}

void AI_PickAndRoll::Exit() {
    m_system.SetTransaction(Type::eIdle);
}

void AI_PickAndRoll::OnExit() {
    m_player.m_toSkillInstance = nullptr;
}

}  // namespace hc
