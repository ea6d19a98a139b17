/*
 * Drives one player who fetches balls from a crowded court and shoots them. While he fetches,
 * OnTick() chooses and drops targets and decides when to shoot, and Update() does the walking. The
 * target is held weakly, so each use has to lock it first. After the shot he returns to fetching,
 * and on the hard level a walk to a better place may come before it.
 */
#include "matchcore/ai/modes/AISystem_MassBall.h"

#include <algorithm>

#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/modes/GameMatch_MassBall.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Number;

namespace {

class AI_MassBall_Init : public AI_ModeWait {
public:
    explicit AI_MassBall_Init(AISystem& system)
        : AI_ModeWait(system, Type::eMassBall_Init, Type::eMassBall_TraceBall) {}
};

}  // namespace

AISystem_MassBall::AISystem_MassBall(GameMatch_MassBall& match, Player& player)
    : AISystem(match, player, AIStateType::eMassBall_Init, 0) {}

void AISystem_MassBall::_BuildAIState() {
    _AddState(std::make_unique<AI_MassBall_Init>(*this));
    _AddState(std::make_unique<AI_MassBall_TraceBall>(*this));
    _AddState(std::make_unique<AI_MassBall_Positioing>(*this));
    _AddState(std::make_unique<AI_MassBall_Shoot>(*this));
}

void AI_MassBall_TraceBall::OnEnter(AIState* lastState) {
    m_player.set_m_dir(-1);
}

void AI_MassBall_TraceBall::Update(Number fDeltaTime) {
    const auto target = targetBall.lock();
    // He walks only while the target can still be picked up and his hands are empty. Otherwise he
    // is stopped, or he would keep running in his last direction.
    if (target && !m_player.m_bWithBall() && target->m_pickable) {
        PlayerTryMoveToTarget(target->position());
    } else {
        m_player.set_m_dir(-1);
    }
    AIState::Update(fDeltaTime);
    if (m_match.mCurScene->balls.empty() || m_match.curState() != MatchStateType::ePlaying) m_player.set_m_dir(-1);
    // Forgets a ball that he has picked up or that can't be picked up any more. OnTick() chooses a
    // new one only when there is no target.
    if (const auto ball = targetBall.lock(); ball && (m_player.m_ball() == ball.get() || !ball->m_pickable)) {
        targetBall.reset();
    }
}

void AI_MassBall_TraceBall::OnTick() {
    const auto target = targetBall.lock();
    if (!target && !m_player.m_bWithBall()) {
        const UBasketball* chosen = SelectTargetBall();
        // The selection returns a plain pointer. This loop finds the shared owner of the same
        // ball, which the weak reference needs. If nothing was chosen, the target stays empty.
        for (const auto& ball : m_match.mCurScene->balls) {
            if (ball.get() == chosen) targetBall = ball;
        }
    } else if (target && target->m_owner() && target->m_owner() != &m_player) {
        // Another player has the ball. The next tick chooses again.
        targetBall.reset();
    }
    // The request is repeated on each tick until the player accepts a shot.
    if (m_player.m_bWithBall() && PlayerAccepts(Command::Shoot)) Shoot();
}

void AI_MassBall_TraceBall::Shoot() {
    if (m_match.level() == MatchLevel::Hard) {
        AIUtils::PositionAndShoot(m_player, Type::eMassBall_Positioning, Type::eMassBall_Shoot);
    } else {
        m_system.SetTransaction(Type::eMassBall_Shoot);
    }
}

// ----------------------------------------------------------------------------------------------------- choosing a ball

UBasketball* AI_MassBall_TraceBall::SelectTargetBall() {
    return m_match.level() == MatchLevel::Easy ? SelectRandomBall() : SelectBestBall();
}

// Returns a random loose ball, or nullptr if there is none. Of several, the last one in the list of balls is never
// chosen, because Range() excludes its upper limit.
UBasketball* AI_MassBall_TraceBall::SelectRandomBall() const {
    const auto& balls = m_match.mCurScene->balls;
    const auto isLoose = [](const auto& ball) { return ball->m_ballState() == BallState::eLoseBall; };
    const auto count = std::count_if(balls.begin(), balls.end(), isLoose);
    if (count == 0) return nullptr;
    auto at = std::find_if(balls.begin(), balls.end(), isLoose);
    // Steps on from the first loose ball. With 4 loose balls, `i` starts at 0, 1 or 2, and 2 leads
    // to the third. It is always below the count, so the search can't run past the end.
    for (int32_t i = m_match.m_random->Range(0, count - 1); i > 0; --i) at = std::find_if(at + 1, balls.end(), isLoose);
    return at->get();
}

// Returns the nearest special ball, unless it is far away and a normal ball is much nearer.
UBasketball* AI_MassBall_TraceBall::SelectBestBall() {
    const auto& balls = m_match.mCurScene->balls;
    const Player& rival = *m_player.rivalTeam()->GetMember(0);
    // Both lists must be filled before FindSpecialBall(), which reads them.
    AIUtils::SortBallListByDistance(balls, m_player.position(), m_ballsByDistance);
    AIUtils::SortBallListByDistance(balls, rival.position(), m_ballsByRivalDistance);
    if (m_ballsByDistance.empty()) return nullptr;
    const AIUtils::BallDistance* special = FindSpecialBall(rival);
    if (!special) return m_ballsByDistance[0].ball;
    if (special->dist <= GameMatch_MassBall::Max_Special_Ball_Dist) return special->ball;
    const auto normal = std::find_if(m_ballsByDistance.begin(), m_ballsByDistance.end(), AIUtils::NotSpecial);
    // Compares how much further the special ball is. With the special ball at 9 and the normal one
    // at 3, the difference is 6, and the normal ball wins only if the threshold is below 6.
    // Without a normal ball, the special one is taken at any distance.
    const bool isTooFar = normal != m_ballsByDistance.end() &&
                          special->dist - normal->dist > GameMatch_MassBall::Special_Ball_Dist_Diff_Threshold;
    return isTooFar ? normal->ball : special->ball;
}

// Returns the nearest special ball, but not one that his rival will reach first.
const AIUtils::BallDistance* AI_MassBall_TraceBall::FindSpecialBall(const Player& rival) const {
    const auto wanted = std::find_if(m_ballsByRivalDistance.begin(), m_ballsByRivalDistance.end(), AIUtils::IsSpecial);
    // The one special ball that the rival is expected to run for. It is null if he already holds a
    // ball or no special ball is left, and then none is contested.
    const UBasketball* rivals = rival.m_bWithBall() || wanted == m_ballsByRivalDistance.end() ? nullptr : wanted->ball;
    for (const AIUtils::BallDistance& entry : m_ballsByDistance) {
        if (!AIUtils::IsSpecial(entry)) continue;
        // Only the contested ball needs a won race. If he would lose it, the search goes on to the
        // next special ball, even though that one is further away. The result points into
        // m_ballsByDistance, so it is valid only until that list is sorted again.
        if (entry.ball != rivals || AIUtils::CanArriveBefore(m_player, rival, entry.ball->position())) return &entry;
    }
    return nullptr;
}

// ------------------------------------------------------------------------------------------------------------ shooting

// Under the basket he lays the ball up. From everywhere else he shoots.
void AI_MassBall_Shoot::OnEnter(AIState* lastState) {
    Attack(m_player.area == core::Area::eSpecial ? Command::Layup : Command::Shoot);
}

}  // namespace hc
