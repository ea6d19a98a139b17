/*
 * Plays a match by reading its state and choosing, for each frame, a direction and at most one
 * button. Decide() asks Choose() for a Move and passes it to the thumbs; Choose() branches by the
 * match's state, its mode and who has the ball, into Attack(), Shoot(), Defend() and
 * FightForBall(). Most choices are made afresh each frame. Only the time of the last pass and the
 * fill and error of the current shot are carried over, so Shoot() relies on being called frame
 * after frame during a shot.
 */
#include "tests/rig/ScriptedPerson.h"

#include <cmath>

#include "client/common/Geometry.h"
#include "client/session/Client.h"
#include "client/views/MatchView.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/ReboundHelper.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/modes/GameMatch_GrabPoint.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/rig/TestClient.h"

namespace hc {

namespace {

using enum BallState;

Vector2 OnFloor(const IM::Vector3& place) {
    return GameUtils::StripV3Y(IM::Utils::Convert(place));
}

Vector2 Rim(const Player& me) {
    return OnFloor(me.match->mCurScene->mBasket->m_vShootTarget());
}

// Returns the vector from the player to a place, or zero if he is there.
Vector2 WayTo(const Player& me, Vector2 place) {
    // The small dead zone stops him from running back and forth over the place.
    const Vector2 way = place - OnFloor(me.position());
    return Length(way) < 0.3f ? Vector2() : way;
}

// Returns the direction in which to push the stick, so that the player runs along `way`. The game rounds the stick's
// angle down to a multiple of 15 degrees, so this function adds half of that.
Vector2 Aimed(Vector2 way) {
    // Angles count from the y axis towards x. A way at 89.9 degrees becomes 97.4, which the game
    // rounds down to 90; without the addition it would become 75.
    const float angle = std::atan2(way.x, way.y) + 7.5f * kDegToRad;
    // A zero way must stay zero, because its angle would come out as 7.5 degrees and push the
    // stick.
    return way == Vector2() ? way : Vector2{std::sin(angle), std::cos(angle)};
}

bool IsShooting(const Player& me) {
    return me.m_StateMachine->IsIn(PlayerStateType::ePrepareToShoot) ||
           me.m_StateMachine->IsIn(PlayerStateType::eShoot);
}

// Considers only loose and rebounding balls, and returns nullptr if there are none. A ball that is
// held, passed or shot doesn't count.
const UBasketball* NearestFreeBall(const GameMatch& match, const Player& me) {
    const UBasketball* nearest = nullptr;
    const auto distance = [&me](const UBasketball& ball) {
        return Distance(OnFloor(ball.position()), OnFloor(me.position()));
    };
    for (const auto& ball : match.mCurScene->balls) {
        const bool isFree = ball->m_ballState() == eLoseBall || ball->m_ballState() == eRebound;
        if (isFree && (!nearest || distance(*ball) < distance(*nearest))) nearest = ball.get();
    }
    return nearest;
}

// Returns the place from which he wants to shoot.
Vector2 SpotFor(const GameMatch& match, const Player& me) {
    const auto* const zones = dynamic_cast<const GameMatch_GrabZone*>(&match);
    // A point 1.8 from the rim on the line to the player: from 5 away he runs 3.2. If he is nearer
    // than 1.8, the point lies behind him.
    if (!zones) return Rim(me) - Normalized(Rim(me) - OnFloor(me.position())) * 1.8f;
    constexpr int32_t kMine = 1;
    std::optional<Vector2> spot;
    // Skips entry 0. Of the zones that aren't his yet, he takes the one nearest to the rim, and if
    // he owns them all, the rim itself.
    for (size_t zone = 1; zone < zones->m_zonePosition.size(); ++zone) {
        const Vector2 place = OnFloor(zones->m_zonePosition[zone]);
        const bool isNearer = !spot || Distance(place, Rim(me)) < Distance(*spot, Rim(me));
        if (zones->m_zoneOwnership[zone] != kMine && isNearer) spot = place;
    }
    return spot.value_or(Rim(me));
}

// Returns the first undefended mate in the team's order, or nullptr if all are defended.
const Player* FreestMate(const Player& me) {
    for (const Player* mate : *me.m_team) {
        if (mate != &me && !mate->IsDefended()) return mate;
    }
    return nullptr;
}

}  // namespace

// The seed comes from the settings, so the same seed draws the same sequence of release errors.
ScriptedPerson::ScriptedPerson(TestClient& client)
    : thumbs(client), m_client(client), m_random(playtestSettings().seed) {}

void ScriptedPerson::PlayUntil(const std::function<bool()>& condition, double seconds, std::string_view what,
                               CallSite caller) {
    const auto isDone = [&] {
        if (condition()) return true;
        Decide();
        return false;
    };
    m_client.RunUntil(isDone, seconds, what, caller);
    thumbs.LetGo();
}

void ScriptedPerson::PlayFor(double seconds) {
    const double end = Clock::Seconds() + seconds;
    // The limit is a second longer than the condition needs, so that the condition ends the wait
    // before the limit can throw.
    PlayUntil([end] { return Clock::Seconds() >= end; }, seconds + 1);
}

void ScriptedPerson::PlayToEnd(double seconds, CallSite caller) {
    const auto isOver = [] {
        const GameMatch* const match = Client::Current()->mCurMatch();
        return match && match->curState() == MatchStateType::eOver;
    };
    PlayUntil(isOver, seconds, "the match's end", caller);
}

void ScriptedPerson::Decide() {
    // The popup is tapped only once the loading screen is gone. The thumbs stay as they are in
    // that frame.
    if (m_client.IsShown("MatchRule(Clone)/Window/OK") && !m_client.IsShown("UIChallengeLoading_1(Clone)")) {
        return m_client.Tap("MatchRule(Clone)/Window/OK");
    }
    const MatchView* const view = MatchView::Current();
    const Player* const me = view ? view->mainRole() : nullptr;
    // Without a match or a player of his own, the empty Move centres the stick and releases the
    // button.
    const Move move = me ? Choose(*view->match(), *me) : Move();
    thumbs.Push(Aimed(move.way));
    thumbs.Hold(move.button);
}

ScriptedPerson::Move ScriptedPerson::Choose(const GameMatch& match, const Player& me) {
    const MatchStateType state = match.curState();
    if (state == MatchStateType::eFreeThrowStart) return me.m_bWithBall() ? Shoot(me) : Move();
    // Keeps only the button, because he doesn't run during the tip-off.
    if (state == MatchStateType::eTipOff) return {{}, FightForBall(match, me).button};
    if (state != MatchStateType::ePlaying) return {};
    if (me.m_bWithBall()) return Attack(match, me);
    if (const auto* const race = dynamic_cast<const GameMatch_GrabPoint*>(&match)) {
        return race->curPoint ? Move{OnFloor(race->curPoint->position) - OnFloor(me.position())} : Move();
    }
    const UBasketball* const ball = match.mCurScene->mBall();
    // With several balls, one holder says nothing about the others, so he goes on to look for a
    // free ball.
    const Player* const holder = ball && match.m_maxBallCount == 1 ? ball->m_owner() : nullptr;
    if (holder) return holder->m_team == me.m_team ? Move{{}, Command::RequireBall} : Defend(me, *holder);
    if (match.matchType() == core::MatchType::MT_BLOCK_STORM) {
        const Player& driver = *me.rivalTeam()->GetMember(0);
        if (driver.m_blockable->blockable()) return {{}, Command::Block};
        // Stands in the driver's way until the shot can be blocked: if the driver is 5 from the
        // rim, the spot is 3 from him and 2 from the rim.
        return {WayTo(me, Lerp(OnFloor(driver.position()), Rim(me), 0.6f))};
    }
    if (match.matchType() == core::MatchType::MT_REBOUND_STORM && ball && ball->m_ballState() == eRebound) {
        const bool isInReach = ReboundHelper::InReboundRange(me, nullptr, PlayerStateType::eRebound);
        return {WayTo(me, OnFloor(ball->m_reboundPlacement)), isInReach ? Command::Rebound : Command::None};
    }
    return FightForBall(match, me);
}

// The order matters. A shot that has begun is carried through, since leaving Shoot() would release
// the button. Next comes taking the ball out, then a pass, and only then a new shot or a run
// towards the spot.
ScriptedPerson::Move ScriptedPerson::Attack(const GameMatch& match, const Player& me) {
    constexpr double kSecondsBetweenPasses = 6;
    if (IsShooting(me)) return Shoot(me);
    // He has moved with the ball and now holds it, so he passes or shoots instead of running.
    const bool isStuck = me.m_StateMachine->IsIn(PlayerStateType::eHold) && me.m_bMovedWithBall;
    const bool mustGoOut = match.m_ruler->m_toCheckBallTeam() == me.m_team;
    if (mustGoOut && !isStuck) return {Vector2{0, 3} - OnFloor(me.position())};

    // The comparison serves as an index: the first member passes to member 1, anyone else to
    // member 0. When the ball must go out, it doesn't matter whether that mate is defended or how
    // recent the last pass is.
    const Player* const mate = mustGoOut ? me.m_team->GetMember(&me == me.m_team->GetMember(0)) : FreestMate(me);
    if (mate && (mustGoOut || (me.IsDefended() && Clock::Seconds() > m_lastPass + kSecondsBetweenPasses))) {
        // Holds Pass until the player passes, which takes a few turns.
        if (me.m_StateMachine->IsIn(PlayerStateType::ePass)) m_lastPass = Clock::Seconds();
        return {OnFloor(mate->position()) - OnFloor(me.position()), Command::Pass};
    }
    const Vector2 way = WayTo(me, SpotFor(match, me));
    const GameTime& clocks = *match.m_gameTime;
    const bool isLate = clocks.m_game24CountEnable() && clocks.m_count24Time() < IM::Number::FromInt(3);
    const bool isOpenJumper = match.m_maxBallCount == 1 && !me.IsDefended() && me.area == core::Area::eMiddle;
    return isStuck || isLate || isOpenJumper || Length(way) < 0.5f ? Shoot(me) : Move{way};
}

// Releases Shoot when the bar is nearly full, because the release takes a moment to reach the match.
ScriptedPerson::Move ScriptedPerson::Shoot(const Player& me) {
    constexpr float kBestFill = 0.93f;
    const ShootStrength& bar = *me.shootStrength;
    // Until the bar runs, each frame draws a new error, so the last one drawn holds for the whole
    // shot and isn't changed halfway.
    if (!me.m_StateMachine->IsIn(PlayerStateType::eShoot) || !bar.unfinished) {
        m_fill = 0;
        m_error = std::normal_distribution<double>()(m_random) * releaseError;
        return {{}, Command::Shoot};
    }
    const float shown = static_cast<float>(bar.ratio_show());
    // The bar shows the same value rising and falling, so a drop is mirrored at 1: after 1.0, a
    // shown 0.9 counts as 1.1 and then 0.8 as 1.2.
    m_fill = shown < m_fill ? 2 - shown : shown;
    // Dividing by the bar's duration turns seconds into a share of the bar. An error of 0.05 s on
    // a bar of 0.5 s moves the release from 0.93 to 1.03, when the bar is already falling. A
    // negative error releases early.
    const bool holdsOn = m_fill < kBestFill + m_error / static_cast<float>(bar.total_seconds);
    return {{}, holdsOn ? Command::Shoot : Command::None};
}

ScriptedPerson::Move ScriptedPerson::Defend(const Player& me, const Player& holder) {
    // Farther than 2 away, or while the holder isn't attacking, he holds Defense instead of
    // jumping.
    const bool isAtHim = me.GetDistToOther(&holder) < IM::Number::two;
    return {{}, isAtHim && AIUtils::IsAttacking(holder) ? Command::Block : Command::Defense};
}

ScriptedPerson::Move ScriptedPerson::FightForBall(const GameMatch& match, const Player& me) {
    constexpr IM::Number kUntilHandIsUp = IM::Number::Parts(0, 600);
    const UBasketball* const ball = NearestFreeBall(match, me);
    if (!ball) {
        const UBasketball* const flying = match.mCurScene->mBall();
        const bool isPass = flying && flying->m_ballState() == eUseBall_Pass;
        // Stands still during a pass. Otherwise he waits 1.5 in front of the rim, where a rebound
        // may come down.
        return isPass ? Move() : Move{WayTo(me, Rim(me) - Vector2{0, 1.5f})};
    }
    if (ball->m_ballState() == eLoseBall) return {OnFloor(ball->position()) - OnFloor(me.position())};
    // Judges the ball by where it will be when his hand is up, not by where it is now: between 1
    // and 3 high and less than 2 away on the floor. He still runs to the place where the rebound
    // is expected.
    const IM::Vector3 soon = ball->GetPositionInAir(ball->m_fTime + kUntilHandIsUp);
    const bool isInReach = soon.y < IM::Number::FromInt(3) && soon.y > IM::Number::one &&
                           Distance(OnFloor(soon), OnFloor(me.position())) < 2;
    return {WayTo(me, OnFloor(ball->m_reboundPlacement)), isInReach ? Command::Rebound : Command::None};
}

}  // namespace hc
