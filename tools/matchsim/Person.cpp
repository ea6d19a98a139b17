/*
 * Decides turn by turn what a simulated person presses, from what the match looks like at that
 * moment. Decide() picks an action by the state of the match, and Play() picks one by the mode and
 * by who has the ball. The match is only read here; the sole effect on it is the returned
 * TurnInput. Reaction and release times are counted in calls, so Decide() has to be called exactly
 * once in each turn.
 */
#include "tools/matchsim/Person.h"

#include "headless/Stick.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc::matchsim {

using IM::Number;
using IM::Vector3;

namespace {

// Also serves as letting go of a button: Shoot() returns it to release the ball.
constexpr TurnInput NOTHING = {InputDirection::None, Command::None};

TurnInput Press(Command button) {
    return {InputDirection::None, button};
}

}  // namespace

// Keeps references to the match and to the first player of each team. Both teams must have their
// players by now, and the match must outlive this object.
Person::Person(const GameMatch& match, uint32_t seed)
    : m_match(match)
    , m_self(*match.m_homeTeam->GetMember(0))
    , m_rival(*match.m_awayTeam->GetMember(0))
    , m_random(static_cast<int32_t>(seed)) {}

bool Person::IsIn(PlayerStateType state) const {
    return m_self.m_StateMachine->IsIn(state);
}

const Vector3& Person::Rim() const {
    return m_match.mCurScene->mBasket->m_vShootTarget();
}

TurnInput Person::RunTo(const Vector3& place, Command button) const {
    constexpr Number kThere = Number::Parts(0, 200);
    // Close to the place he stops steering, so that he doesn't run to and fro across it. The
    // button is pressed in either case.
    if (MatchUtils::HorizonalDistance(place, m_self.position()) < kThere) return Press(button);
    return {StickTowards(m_self, place), button};
}

TurnInput Person::Decide() {
    switch (m_match.curState()) {
        case MatchStateType::eShowRule:
            return Press(Command::EndShowRule);
        case MatchStateType::eFreeThrowStart:
            return Shoot();
        case MatchStateType::ePlaying:
            return Play();
        default:
            return NOTHING;
    }
}

TurnInput Person::Play() {
    if (m_match.matchType() == core::MatchType::MT_BLOCK_STORM) {
        return AIUtils::IsAttacking(m_rival) ? Block() : GetReady();
    }
    if (const auto* zones = dynamic_cast<const GameMatch_GrabZone*>(&m_match)) {
        return m_self.m_bWithBall() ? TakeZone(*zones) : FetchBall();
    }
    // From here on, the mode is one with a single ball. If nobody owns it, or there is none,
    // FightForBall() deals with that.
    if (m_self.m_bWithBall()) return Attack();
    const UBasketball* ball = m_match.mCurScene->mBall();
    return ball && ball->m_owner() ? Defend() : FightForBall();
}

// ------------------------------------------------------------------------------------------------------------- attacks

TurnInput Person::Attack() {
    // A shot that has begun must go on through Shoot(), wherever he is. Shoot() has already reset
    // m_range, so the code below would choose a new distance and might make him run instead.
    if (IsIn(PlayerStateType::ePrepareToShoot) || IsIn(PlayerStateType::eShoot)) return Shoot();
    const Vector3& rim = Rim();
    // Chosen once for each attack, since Shoot() sets it back to zero. The lowest choice is 2, so
    // a chosen distance is never mistaken for zero. With a range of 5, he runs while he is 6 away
    // and shoots at 5.
    if (m_range == Number::zero) m_range = m_random.Range(Number::FromInt(2), Number::FromInt(7));
    const bool isStuck = IsIn(PlayerStateType::eHold) && m_self.m_bMovedWithBall;
    if (isStuck || MatchUtils::HorizonalDistance(rim, m_self.position()) <= m_range) return Shoot();
    return RunTo(rim);
}

// Holds the button until the ball should leave his hand.
TurnInput Person::Shoot() {
    // Until the shot has really started, he keeps pressing and draws the release time again, so
    // the countdown begins with the first turn in eShoot. With a release of 3, he holds the button
    // for two of those turns and lets go in the third.
    if (!IsIn(PlayerStateType::eShoot)) {
        m_release = m_random.Range(2, 9);
        m_range = Number::zero;
        return Press(Command::Shoot);
    }
    return --m_release > 0 ? Press(Command::Shoot) : NOTHING;
}

// Runs to the nearest zone that isn't his yet, and shoots from there.
TurnInput Person::TakeZone(const GameMatch_GrabZone& game) {
    constexpr int32_t kMine = 1;
    const bool isShooting = IsIn(PlayerStateType::ePrepareToShoot) || IsIn(PlayerStateType::eShoot);
    const int32_t here = game.DetectZone(m_self.position());
    // Zone 0 stands for being outside the zones, so its owner isn't looked up.
    if (isShooting || (here != 0 && game.m_zoneOwnership[static_cast<size_t>(here)] != kMine)) return Shoot();
    // The rim remains the target if all zones are his already.
    Vector3 target = Rim();
    Number least = Number::max;
    for (size_t zone = 1; zone < game.m_zonePosition.size(); ++zone) {
        const Number distance = MatchUtils::HorizonalDistance(game.m_zonePosition[zone], m_self.position());
        if (game.m_zoneOwnership[zone] == kMine || distance >= least) continue;
        least = distance;
        target = game.m_zonePosition[zone];
    }
    return RunTo(target);
}

TurnInput Person::FetchBall() const {
    const UBasketball* nearest = nullptr;
    Number least = Number::max;
    for (const auto& ball : m_match.mCurScene->balls) {
        const Number distance = MatchUtils::HorizonalDistance(ball->position(), m_self.position());
        // Only loose balls count; those in a hand or in flight are passed over. If none is loose,
        // he waits.
        if (ball->m_ballState() != BallState::eLoseBall || distance >= least) continue;
        least = distance;
        nearest = ball.get();
    }
    return nearest ? RunTo(nearest->position()) : NOTHING;
}

// ------------------------------------------------------------------------------------------------------------- defence

// Waits under the basket for the next attack.
TurnInput Person::GetReady() {
    // Drawn again in each turn until the rival attacks, so the last value before the attack
    // counts. Defend() does the same.
    m_reaction = m_random.Range(1, 8);
    return RunTo(Rim());
}

// Tries one block in each attack. Like a real player, he is sometimes too late: he jumps up to six turns after the
// first one in which he could block.
TurnInput Person::Block() {
    const UBasketball* ball = m_match.mCurScene->mBall();
    // Turns in which he can't block must not count, so this check comes before the countdown. With
    // a reaction of 3, he jumps in the third turn in which he could. After that the number is
    // negative, which prevents a second try until it is drawn again.
    if (!AIUtils::CanBlock(m_self, m_rival, Number::zero, Number::zero, ball)) return NOTHING;
    return --m_reaction == 0 ? Press(Command::Block) : NOTHING;
}

TurnInput Person::Defend() {
    constexpr Number kAtHim = Number::Parts(1, 500);
    if (AIUtils::IsAttacking(m_rival)) return Block();
    m_reaction = m_random.Range(1, 8);
    // Close to the rival, he tries to steal in about one of 40 turns; otherwise he defends.
    const bool triesSteal = m_self.GetDistToOther(&m_rival) < kAtHim && m_random.Range(0, 40) == 0;
    return Press(triesSteal ? Command::Steal : Command::Defense);
}

TurnInput Person::FightForBall() {
    constexpr Number kJump = Number::half;  // seconds until his hand is up
    const UBasketball* ball = m_match.mCurScene->mBall();
    if (!ball) return NOTHING;
    if (ball->m_ballState() != BallState::eRebound) {
        // Drawn until the rebound starts and then kept, so that the height doesn't change while he
        // waits for the ball.
        m_catchHeight = m_random.Range(Number::two, Number::Parts(3, 200));
        return RunTo(ball->m_ballState() == BallState::eLoseBall ? ball->position() : Rim());
    }
    // Looks ahead by the time the jump takes: with a catch height of 2.5, he presses the button
    // once the ball will be below 2.5 half a second later.
    const bool isTime = ball->GetPositionInAir(ball->m_fTime + kJump).y < m_catchHeight;
    return RunTo(ball->m_reboundPlacement, isTime ? Command::Rebound : Command::None);
}

}  // namespace hc::matchsim
