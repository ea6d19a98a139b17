/*
 * Drives one player through a loop: wait, fetch a ball, walk to a zone, shoot, and fetch again. A
 * collision while he fetches or walks leads to a step aside, after which he resumes according to
 * whether he has a ball. The states propose their successors through m_system.SetTransaction().
 * The walking state also reads shootingZone from the shooting state, so that he doesn't head for a
 * zone where his last shot is still undecided. That shot is followed through the ball's events,
 * which can arrive long after he has left the shooting state.
 */
#include "matchcore/ai/modes/AISystem_GrabZone.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

// Keeps the default IsReady(), which is true, so the first Update() already proposes fetching a
// ball.
class AI_GrabZone_Init : public AI_ModeWait {
public:
    explicit AI_GrabZone_Init(AISystem& system)
        : AI_ModeWait(system, Type::eGrabZone_Init, Type::eGrabZone_TraceBall) {}
};

}  // namespace

AISystem_GrabZone::AISystem_GrabZone(GameMatch_GrabZone& match, Player& player, uint32_t aiID)
    : AISystem(match, player, AIStateType::eGrabZone_Init, aiID), m_mode(match) {}

void AISystem_GrabZone::_BuildAIState() {
    _AddState(std::make_unique<AI_GrabZone_Init>(*this));
    _AddState(std::make_unique<AI_GrabZone_TraceBall>(*this));
    _AddState(std::make_unique<AI_GrabZone_Positioning>(*this));
    _AddState(std::make_unique<AI_GrabZone_AvoidDefender>(*this));
    _AddState(std::make_unique<AI_GrabZone_Shoot>(*this));
}

// ----------------------------------------------------------------------------------------------------- fetching a ball

void AI_GrabZone_TraceBall::Update(Number fDeltaTime) {
    // This walks to the target of an earlier Update(). A ball chosen further down is approached
    // from the next Update() on.
    if (targetBall) PlayerTryMoveToTarget(targetBall->position());
    AIState::Update(fDeltaTime);
    if (m_match.mCurScene->balls.empty() || m_match.curState() != MatchStateType::ePlaying) m_player.set_m_dir(-1);
    if (!targetBall) targetBall = SelectTargetBall();
    // Another player got the ball first. The choice is made above this check, so a new target is
    // picked in the next Update(), and he stands until then.
    if (targetBall && targetBall->m_owner() && targetBall->m_owner() != &m_player) {
        targetBall = nullptr;
        m_player.set_m_dir(-1);
    }
    if (!m_player.m_bWithBall()) return;
    m_system.SetTransaction(Type::eGrabZone_Positioning);
    if (targetBall == m_player.m_ball()) targetBall = nullptr;
}

// Returns the nearest ball. Above the easy level, returns the second nearest if a faster rival wants the nearest.
UBasketball* AI_GrabZone_TraceBall::SelectTargetBall() {
    const auto& balls = m_match.mCurScene->balls;
    AIUtils::SortBallListByDistance(balls, m_player.position(), m_ballsByDistance);
    if (m_ballsByDistance.empty()) return nullptr;
    UBasketball* nearest = m_ballsByDistance[0].ball;
    const Player& rival = *m_player.rivalTeam()->GetMember(0);
    // The size check also protects the access to the second entry below. A rival who already holds
    // a ball isn't competing, so the nearest ball is taken without a race.
    if (m_match.level() == MatchLevel::Easy || m_ballsByDistance.size() < 2 || rival.m_bWithBall() ||
        AIUtils::CanArriveBefore(m_player, rival, nearest->position())) {
        return nearest;
    }
    AIUtils::SortBallListByDistance(balls, rival.position(), m_ballsByRivalDistance);
    // Losing the race matters only if the rival's own nearest ball is the same one. If the rival
    // is closer to a different ball, the nearest stays the choice.
    return m_ballsByRivalDistance[0].ball == nearest ? m_ballsByDistance[1].ball : nearest;
}

void AI_GrabZone_TraceBall::OnPlayerCollided(Player* colPlayer) {
    Debug::Log("AI_GrabZone_TraceBall.OnPlayerCollided.");
    m_system.SetTransaction(Type::eGrabZone_AvoidDefender);
}

// ----------------------------------------------------------------------------------------------------- choosing a zone

void AI_GrabZone_Positioning::OnEnter(AIState* lastState) {
    AI_ModeWalkToShot::OnEnter(lastState);
    // If no walk begins, nothing would report an arrival later, so the shot is proposed directly.
    if (!PlayerTryMoveToTarget(SeekMoveTarget())) ArriveAtMoveTarget();
}

void AI_GrabZone_Positioning::OnPlayerCollided(Player* colPlayer) {
    Debug::Log("AI_GrabZone_Positioning.OnPlayerCollided.");
    m_system.SetTransaction(Type::eGrabZone_AvoidDefender);
}

// Returns where he should shoot from. The computer plays for the away side, and gains nothing by a goal from a zone
// that this side owns already. So these zones are left out.
Vector3 AI_GrabZone_Positioning::SeekMoveTarget() {
    const Vector3& position = m_player.position();
    const int32_t current = m_mode.DetectZone(position);
    const auto* shot = m_system.GetState<AI_GrabZone_Shoot>(Type::eGrabZone_Shoot);
    std::array<Zone, GameMatch_GrabZone::ZONE_COUNT> zones;
    size_t count = 0;
    // Zones are numbered from 1. A shootingZone of 0 therefore matches none of them and excludes
    // nothing.
    for (int32_t k = 1; k <= GameMatch_GrabZone::ZONE_COUNT; ++k) {
        const auto zone = static_cast<size_t>(k);
        if (m_mode.m_zoneOwnership[zone] == 2 || k == shot->shootingZone) continue;
        const Number distance = MatchUtils::HorizonalDistance(m_mode.m_zonePosition[zone], position);
        // The zone where he stands counts as distance zero, however far he is from its centre, so
        // it sorts to the front.
        zones[count++] = {k, k == current ? Number::zero : distance};
    }
    // Only the first `count` entries are filled. Equal distances are ordered by number, because
    // std::sort promises no order for equal elements and the choice must not depend on it.
    std::sort(zones.begin(), zones.begin() + count, [](const Zone& a, const Zone& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.number < b.number;
    });
    const Zone* chosen = ChooseZone(zones.data(), count);
    // His own position means that he needn't walk. That is the answer when no zone is left, and
    // also when the chosen zone is the one he is in, so he doesn't walk to its centre first.
    return chosen && chosen->number != current ? m_mode.m_zonePosition[static_cast<size_t>(chosen->number)] : position;
}

const AI_GrabZone_Positioning::Zone* AI_GrabZone_Positioning::ChooseZone(const Zone* zones, size_t count) const {
    if (count == 0) return nullptr;
    // Finds the nearest zone with this owner. It takes the first match, so it relies on `zones`
    // being sorted by distance.
    const auto nearestOf = [&](int32_t owner) -> const Zone* {
        const auto isOwned = [&](const Zone& z) {
            return m_mode.m_zoneOwnership[static_cast<size_t>(z.number)] == owner;
        };
        const Zone* found = std::find_if(zones, zones + count, isOwned);
        return found == zones + count ? nullptr : found;
    };
    switch (m_match.level()) {
        case MatchLevel::Easy:
            // Of several zones, the furthest is never chosen, because Range() excludes its upper limit.
            return zones + m_match.m_random->Range(0, static_cast<int64_t>(count) - 1);
        case MatchLevel::Normal:
            return zones;
        case MatchLevel::Hard: {
            // A zone that the opponent holds is worth a slightly longer way, because a goal from there costs him a
            // point.
            const Zone* taken = nearestOf(1);
            const Zone* free = nearestOf(0);
            if (!taken || !free) return taken ? taken : free;
            // The extra running time for the opponent's zone. With distances of 6 and 4 and a
            // speed of 4, it is (6 - 4) / 4 = 0.5. If the opponent's zone is the nearer one, the
            // value is negative.
            const Number longer = (taken->distance - free->distance) / AIUtils::CurrentRunSpeed(m_player);
            return longer < GameMatch_GrabZone::ZONE_ARRIVE_TIME_DIFF_THRESHOLD ? taken : free;
        }
        default:
            return nullptr;
    }
}

// --------------------------------------------------------------------------------------------------- avoiding a player

void AI_GrabZone_AvoidDefender::OnEnter(AIState* lastState) {
    if (!PlayerTryMoveToTarget(StepAside(m_player, m_moveTarget()))) ArriveAtMoveTarget();
}

void AI_GrabZone_AvoidDefender::ArriveAtMoveTarget() {
    // He may have lost or gained a ball in the collision, so the next state depends on what he
    // holds now and not on the state he came from.
    m_system.SetTransaction(m_player.m_bWithBall() ? Type::eGrabZone_Positioning : Type::eGrabZone_TraceBall);
}

// ------------------------------------------------------------------------------------------------------------ shooting

void AI_GrabZone_Shoot::Update(Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    // This is the usual way out after the release, and also the way out if he loses the ball
    // before it.
    if (!m_player.m_bWithBall()) {
        m_system.SetTransaction(Type::eGrabZone_TraceBall);
        return;
    }
    // He has asked for the shot and still holds the ball. Once he is in neither shooting state,
    // the attempt has ended without a release, and he looks for a zone again.
    if (shooted) {
        const bool isShooting = PlayerIsIn(State::eShoot) || PlayerIsIn(State::ePrepareToShoot);
        if (!isShooting) m_system.SetTransaction(Type::eGrabZone_Positioning);
        return;
    }
    if (m_player.m_toSkillInstance) return;
    RequestSkill(Command::Shoot);
    m_player.m_bForceShoot = true;
    // Subscribes before the shot can be released, so that OnShoot() doesn't miss it. `shooted`
    // then keeps later calls from requesting a second shot until OnEnter() resets it.
    FollowShot(*m_player.m_ball());
    shooted = true;
}

// Keeps one set of subscriptions for each ball, so a shot in the air can still be followed while
// he shoots with another ball. The ball's m_id is the index, so it must be below BALL_COUNT.
void AI_GrabZone_Shoot::FollowShot(UBasketball& ball) {
    const auto isOver = [this](UBasketball* b) { OnShootOver(*b); };
    m_awaited = &ball;
    m_shots[ball.m_id] = {ball.onShoot.Add([this](UBasketball* b) { OnShoot(*b); }), ball.onShootGoal.Add(isOver),
                          ball.onRebound.Add(isOver)};
}

void AI_GrabZone_Shoot::OnShoot(const UBasketball& ball) {
    // The zone is taken at the moment of release, because that is where the shot counts from for
    // SeekMoveTarget().
    shootingZone = m_mode.DetectZone(m_player.position());
    m_shots[ball.m_id].shot.Remove();
    // Clearing m_awaited tells OnExit() that the shot was released. The goal and rebound
    // subscriptions then survive the change of state.
    if (m_awaited == &ball) m_awaited = nullptr;
}

// Goal and rebound both lead here. Whichever comes first ends the shot, so both subscriptions are
// removed and the zone is open to him again.
void AI_GrabZone_Shoot::OnShootOver(const UBasketball& ball) {
    shootingZone = 0;
    m_shots[ball.m_id].goal.Remove();
    m_shots[ball.m_id].rebound.Remove();
}

void AI_GrabZone_Shoot::OnExit() {
    m_player.m_toSkillInstance = nullptr;
    const UBasketball* missed = std::exchange(m_awaited, nullptr);
    // He never released the shot. The subscriptions to the ball's events must go, or the next player's shot with this
    // ball would count as his.
    if (missed) m_shots[missed->m_id] = {};
}

}  // namespace hc
