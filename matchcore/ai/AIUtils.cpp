/*
 * Turns the current state of the match into decisions for one player: how to attack, whom to pass
 * to, whether to defend actively and whether to chase the ball. The attacking functions hand their
 * result to the player's AISystem as proposals, while the others return it and leave the action to
 * the caller. Passing goes through a shared rating, PassScore(), which weighs place, free space
 * and strength. Nothing is remembered between calls, since the only data kept here are constant
 * tables. Ties are settled by team order or ball id, so equal input leads to equal choices.
 */
#include "matchcore/ai/AIUtils.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/actions/BlockHelper.h"
#include "matchcore/actions/Pickup.h"
#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/RoadPathManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using core::Area;
using core::PositionType;
using IM::Math;
using IM::Number;
using IM::Vector2;
using IM::Vector3;

namespace {

// One value for each position: none, power forward, small forward, centre, point guard, shooting guard.
template <class T>
struct ByPosition {
    // The index is the numeric value of PositionType, so the order of the initialisers below must
    // follow that enum.
    T values[static_cast<size_t>(PositionType::PT_TOTAL)];

    // A value outside the table falls back to entry 0, the one for no position. A negative value
    // becomes a huge size_t in the cast, so it is caught by the same test.
    T operator[](PositionType position) const {
        const auto place = static_cast<size_t>(position);
        return values[place < std::size(values) ? place : 0];
    }
};

constexpr ByPosition<int> priority = {{0, 4, 3, 5, 1, 2}};  // priority for a ball in the air; 5 is the highest
// Equal values are enough for a screen. A centre (3) can screen a small forward (2) or another
// centre, but not a power forward (4).
constexpr ByPosition<int> prValues = {{0, 4, 2, 3, 1, 1}};  // nobody can screen a defender with a higher value
// For each position the layup and dunk weights add up to less than one, so AttackByPosition()
// always has a positive rest for the shot. A point guard has 0.5 and 0.4, which leaves 0.1. Keep
// this in mind when changing either table.
constexpr ByPosition<Number> LAYUP_WEIGHT = {{Number::zero, Number::Parts(0, 400), Number::Parts(0, 250),
                                              Number::Parts(0, 200), Number::half, Number::Parts(0, 300)}};
constexpr ByPosition<Number> DUNK_WEIGHT = {{Number::zero, Number::Parts(0, 200), Number::half, Number::Parts(0, 400),
                                             Number::Parts(0, 400), Number::Parts(0, 600)}};

bool IsIn(const Player& player, PlayerStateType state) {
    return player.m_StateMachine->IsIn(state);
}

Number RunSpeed(const Player& player, PlayerMovement::Type type) {
    return player.mMovements[static_cast<size_t>(type)].mAttr.m_curSpeed;
}

bool InFavorSectors(const Player& player, PositionType position) {
    const RoadPathManager& sectors = *player.match->m_RoadPathManager;
    return sectors.InSectors(sectors.FavorSectors(position), player);
}

}  // namespace

bool AIUtils::IsGuard(PositionType position) {
    return position == PositionType::PT_PG || position == PositionType::PT_SG;
}

// ----------------------------------------------------------------------------------------------------------- attacking

void AIUtils::AttackByPosition(Player& player, Number totalWeight) {
    AISystem& brain = *player.m_aiMgr;
    Number weights;
    // Each attack that is possible now takes its own share and adds it to `weights`. An attack
    // that is impossible adds nothing, so its share goes to the shot.
    if (player.CanLayup()) {
        const Number weight = LAYUP_WEIGHT[player.m_position];
        brain.SetTransaction(AIStateType::eLayup, totalWeight * weight);
        weights += weight;
    }
    if (player.CanDunk()) {
        const Number weight = DUNK_WEIGHT[player.m_position];
        brain.SetTransaction(AIStateType::eDunk, totalWeight * weight);
        weights += weight;
    }
    // This must come last, because the shot gets what the layup and the dunk left over. With
    // neither of them possible, it gets the whole `totalWeight`. If he cannot shoot, the rest is
    // not given to the others.
    if (player.CanShoot()) brain.SetTransaction(AIStateType::eShoot, totalWeight * (Number::one - weights));
}

// Near must beat both other values outright, and far must beat middle. With near 80, far 80 and
// middle 70 the result is eFar. If all three are equal, it is eMiddle.
Area AIUtils::GetBestShootArea(const Player& player) {
    const uint32_t far = player.GetAttr(AttrSymbol::shoot_far);
    const uint32_t middle = player.GetAttr(AttrSymbol::shoot_middle);
    if (player.GetAttr(AttrSymbol::shoot_near) > std::max(far, middle)) return Area::eNear;
    return far > middle ? Area::eFar : Area::eMiddle;
}

// Big players are judged by area alone, so everywhere except eFar will do for them. The others are
// judged by horizontal distance to the shooting target, with the limit included, whatever their
// area is.
bool AIUtils::InAttackableDistance(const Player& player) {
    constexpr Number kShotRange = Number::Parts(9, 150);
    if (player.m_position == PositionType::PT_PF || player.m_position == PositionType::PT_C) {
        return player.area != Area::eFar;
    }
    const Vector3& target = player.match->mCurScene->mBasket->m_vShootTarget();
    return MatchUtils::HorizonalDistance(player.position(), target) <= kShotRange;
}

bool AIUtils::IsAttacking(const Player& player) {
    const PlayerStateType state = player.m_StateMachine->curStateType();
    return state == PlayerStateType::ePrepareToShoot || state == PlayerStateType::eShoot ||
           state == PlayerStateType::eLayup || state == PlayerStateType::eDunk;
}

namespace {

// `direction` has unit length, so the caller gets the target by multiplying it by `length`.
struct Way {
    Number length;
    Vector2 direction;
};

// Returns a straight way from the player to the area from which he shoots best.
Way WayToArea(const Player& player, Area best, bool isOutside) {
    const PlayGround& ground = *player.match->mCurScene->mGround;
    const Vector2 position = player.position().xz();
    const Vector2 target = player.match->mCurScene->mBasket->m_vShootTarget().xz();
    // The way ends at mFreeThrowLane from the basket, measured on the floor. From 7 away with a
    // lane of 5, he walks 2 towards the basket.
    if (best == Area::eNear) {
        return {Vector2::Distance(position, target) - ground.mFreeThrowLane, (target - position).normalized()};
    }
    // He is too close, so he backs away from the basket by the full mFreeThrowLane, wherever he
    // stands in the near area.
    if (best == Area::eMiddle && player.area == Area::eNear) {
        return {ground.mFreeThrowLane, (position - target).normalized()};
    }
    // The way leads to the three-point line: outwards if he shoots best from far and stands inside it, otherwise
    // inwards. Near the corners the line is straight, so the way leads sideways there.
    const bool isOutwards = best == Area::eFar && !isOutside;
    // The margin applies only to a far shooter who stands too far out. He comes in just to the
    // outer edge of the margin instead of up to the line, and so stays outside it.
    const Number margin = best == Area::eFar && isOutside ? ground.mDist3PtOutside : Number::zero;
    const Vector2 fromCenter = (position - ground.v3PtCenter).normalized();
    Number beyond;
    Vector2 outwards;
    // The angle is measured from the negative direction of the second axis. Beyond m3PointMaxAngle
    // the line no longer follows the arc, so only the sideways distance counts.
    if (Vector2::Angle(fromCenter, -Vector2::up) > ground.m3PointMaxAngle) {
        beyond = Math::Abs(position.x) - (ground.m3PointBaseLine + margin);
        outwards = position.x > Number::zero ? Vector2::right : -Vector2::right;
    } else {
        // `beyond` is positive outside the line and negative inside it. With a radius of 7 and no
        // margin, a player at 5 gets -2 and one at 9 gets 2. The return below turns these into 2
        // outwards and 2 inwards.
        beyond = Vector2::Distance(position, ground.v3PtCenter) - (ground.m3PointRadius + margin);
        outwards = fromCenter;
    }
    return isOutwards ? Way{-beyond, outwards} : Way{beyond, -outwards};
}

}  // namespace

void AIUtils::PositionAndShoot(Player& player, AIStateType positionState, AIStateType shootState) {
    const GameMatch& match = *player.match;
    const PlayGround& ground = *match.mCurScene->mGround;
    AISystem& brain = *player.m_aiMgr;
    // Being in the far area is not enough: he must also be further out than the margin
    // mDist3PtOutside. Between the line and that margin a far shooter is well placed and shoots at
    // once.
    const bool isOutside =
        player.area == Area::eFar && !ground.In3PointRange(player.position().xz(), ground.mDist3PtOutside);
    const Area best = GetBestShootArea(player);
    if (player.area != best || isOutside) {
        const Way way = WayToArea(player, best, isOutside);
        AIState* positioning = brain.GetState(positionState);
        // He shoots from where he is if the brain has no such state, if there is no game mode to
        // give the limit, or if the way is as long as the limit or longer.
        if (positioning && match.gameMode && way.length < match.gameMode->repositionDist) {
            Vector3 target = player.position() + way.direction.x0z() * way.length;
            // He could never reach a target behind the baseline, and would stand there with the ball to the end of the
            // match. So the target is moved onto the court.
            ground.BoundInZone(target);
            // The target is set before the state is proposed, so the state already knows where to
            // go when it is taken up.
            positioning->PlayerTryMoveToTarget(target);
            brain.SetTransaction(positioning);
            return;
        }
    }
    brain.SetTransaction(shootState);
}

// ------------------------------------------------------------------------------------------------------------- passing

PlayerList AIUtils::TeamMatesOf(const Player& player) {
    PlayerList mates;
    for (Player* member : *player.m_team) {
        if (member != &player) mates.Add(member);
    }
    return mates;
}

// The defaulted comparison goes through the fields of Openness in order, and false sorts before
// true. So a guarded mate 9 away who calls for the ball beats an unguarded one 2 away who does
// not. Distance decides only when both flags agree, and if that is equal too, the earlier team
// member stays.
Player* AIUtils::ChoosePassTarget(const Player& player) {
    struct Openness {
        bool isNotCalling, isDefended;
        Number dist;
        auto operator<=>(const Openness&) const = default;
    };
    Player* best = nullptr;
    Openness bestOpenness;
    for (Player* mate : TeamMatesOf(player)) {
        const Openness openness = {!IsIn(*mate, PlayerStateType::eRequireBall), mate->IsDefended(),
                                   player.GetDistToOther(mate)};
        if (best && openness >= bestOpenness) continue;
        best = mate;
        bestOpenness = openness;
    }
    return best;
}

// Tries groups of receivers in a fixed order: mates already outside, then members near the line,
// then guards, then the nearest smaller player. The first group that is not empty decides, even if
// a later one holds a player with a better score.
Player* AIUtils::ChoosePassTargetCheckBall(const Player& player) {
    const PlayerList mates = TeamMatesOf(player);
    if (mates.empty()) return nullptr;

    PlayerList outside;
    for (Player* mate : mates) {
        if (mate->area == Area::eFar) outside.Add(mate);
    }
    if (!outside.empty()) return GetMostPriorPassTarget(outside, player);

    // No team-mate is outside the three-point line yet. Players in the favourite sectors of guards are closest to it.
    // The passer may be one of them. If he is the best choice, he keeps the ball.
    PlayerList nearLine;
    // This loop runs over the whole team, not over `mates`, so that the passer competes with the
    // others. He has no distance to himself and thus loses no points for the way of the pass.
    for (Player* member : *player.m_team) {
        if (InFavorSectors(*member, PositionType::PT_PG) || InFavorSectors(*member, PositionType::PT_SG)) {
            nearLine.Add(member);
        }
    }
    if (!nearLine.empty()) {
        Player* target = GetMostPriorPassTarget(nearLine, player);
        return target == &player ? nullptr : target;
    }

    // A centre or power forward passes to a smaller player. The others take the ball out themselves.
    const PositionType position = player.m_matchPosition();
    if (position != PositionType::PT_C && position != PositionType::PT_PF) return nullptr;
    PlayerList guards;
    Player* nearest = nullptr;
    for (Player* mate : mates) {
        const PositionType other = mate->m_matchPosition();
        if (AIUtils::IsGuard(other)) guards.Add(mate);
        // What counts as too big depends on the passer. A centre may pass to a power forward but
        // not to another centre, while a power forward may pass to neither.
        const bool isBig =
            other == PositionType::PT_C || (other == PositionType::PT_PF && position == PositionType::PT_PF);
        if (!isBig && (!nearest || player.GetDistToOther(mate) < player.GetDistToOther(nearest))) nearest = mate;
    }
    // A guard is preferred even if a small forward is nearer. Without guards, the result is
    // nullptr if every mate is too big.
    return guards.empty() ? nearest : GetMostPriorPassTarget(guards, player);
}

Player* AIUtils::GetNearestRival(const Player& player, Number& dist) {
    Player* nearest = player.GetNearestDefender();
    // The huge distance without a rival lets callers compare as usual: PassScore() then gives the
    // full points for free space.
    dist = nearest ? player.GetDistToOther(nearest) : Number::max;
    return nearest;
}

namespace {

// Returns points, -1 to 3, for how much stronger one player is than another.
int StrengthPoints(Number ratio) {
    if (ratio >= Number::two) return 3;
    if (ratio >= Number::Parts(1, 500)) return 2;
    if (ratio >= Number::one) return 1;
    return ratio >= Number::half ? 0 : -1;
}

// Rates a pass to this player. `othersCapacity` is the mean fighting capacity of the other possible receivers.
Number PassScore(const Player& player, const Player& passer, Number othersCapacity) {
    // Each weight is the worth of one point. A centre in his favourite sectors, with the nearest
    // rival 9 away, no defender, the passer 6 away and a strength equal to the others' mean gets 2
    // * 0.5 + 3 * 0.2 - 1 * 0.3 + 1 * 0.5 = 1.8.
    constexpr Number kPlace = Number::half, kOpen = Number::Parts(0, 200), kUnguarded = Number::one,
                     kStuckDefender = Number::Parts(0, 200), kWay = Number::Parts(0, 300), kStrength = Number::half;
    const auto points = [](int count, Number weight) { return Number::FromInt(count) * weight; };
    const PositionType position = player.m_matchPosition();
    Number toRival;
    AIUtils::GetNearestRival(player, toRival);
    const Number toPasser = passer.GetDistToOther(&player);
    const Player* defender = player.m_defenseTarget;

    Number score;
    // Home is taken from m_position, but the extra point below from m_matchPosition. The two
    // fields are read separately and need not agree.
    const bool isAtHome = InFavorSectors(player, player.m_position);
    const bool isKeyPosition = position == PositionType::PT_C || position == PositionType::PT_SG;
    // Two points go to a centre or shooting guard at home, one to anybody else at home, and one to
    // a point guard wherever he is.
    score += points(isAtHome && isKeyPosition ? 2 : isAtHome || position == PositionType::PT_PG ? 1 : 0, kPlace);
    score += points(toRival >= Number::FromInt(8) ? 3 : toRival > Number::FromInt(5) ? 1 : 0, kOpen);
    // `defender` is his assigned opponent, who need not be the nearest rival measured above.
    // Without one, the points for being unguarded, for a stuck defender and for the duel are all
    // left out.
    if (defender) {
        score += points(player.GetDistToOther(defender) >= Number::FromInt(6) ? 1 : 0, kUnguarded);
        score += points(defender->m_enableMovement ? 0 : 1, kStuckDefender);
    }
    score += points(toPasser >= Number::FromInt(10) ? -2 : toPasser > Number::FromInt(5) ? -1 : 0, kWay);
    score += points(StrengthPoints(player.m_fightingCapacity() / othersCapacity), kStrength);
    if (defender) {
        score += points(StrengthPoints(player.m_fightingCapacity() / defender->m_fightingCapacity()), kStrength);
    }
    return score;
}

}  // namespace

Player* AIUtils::GetMostPriorPassTarget(std::span<Player* const> players, const Player& passer) {
    // A single candidate is returned without a rating. This also keeps `others` at one or more, so
    // the division below never has a zero divisor.
    if (players.size() < 2) return players.empty() ? nullptr : players[0];
    Number capacity;
    for (const Player* player : players) capacity += player->m_fightingCapacity();
    const Number others = Number::FromInt(static_cast<int64_t>(players.size()) - 1);

    Player* best = nullptr;
    Number bestScore = Number::min;
    for (Player* player : players) {
        // Each player is compared with the mean of the rest, without himself. With capacities 100,
        // 200 and 300, the first is measured against (600 - 100) / 2 = 250. On equal scores the
        // earlier player in the list wins.
        const Number score = PassScore(*player, passer, (capacity - player->m_fightingCapacity()) / others);
        if (score <= bestScore) continue;
        best = player;
        bestScore = score;
    }
    return best;
}

// ----------------------------------------------------------------------------------------------------------- defending

bool AIUtils::CanBlock(const Player& player, const Player& target, Number deviation, Number timingRatio,
                       const UBasketball* ball) {
    if (!BlockHelper::CanBlockInAreaWithCurrentSkills(player, ball)) {
        Debug::Log("No block skill is valid filtered by area.");
        return false;
    }
    // The window is read from the target's current clip, so it has a meaning only while he is
    // attacking.
    if (!IsAttacking(target)) return false;
    const PlayerState& attack = *target.m_StateMachine->m_curState();
    const bool isWindingUp = attack.m_eState == PlayerStateType::ePrepareToShoot;
    // A clip that runs backwards is a pump fake, so there is no shot to block.
    if (isWindingUp && target.animMgr->GetSpeed(attack.m_curAction) < Number::zero) return false;

    const AnimAttr* clip = target.m_animAttributes.GetAnimAttrById(attack.m_eState, attack.m_curAction);
    const auto* window = clip ? clip->Get<KeyFrame_Blockable>() : nullptr;
    if (!window) return false;
    const Number frameRate = target.animMgr->GetFrameRate(attack.m_curAction);
    Number start = window->TimeAt(frameRate);
    // The length of the window is stored in frames. Dividing by the frame rate gives seconds, the
    // unit of m_time: 6 frames at 30 per second last 0.2.
    Number end = start + Number::FromInt(window->blockFrame) / frameRate;
    if (attack.m_eState == PlayerStateType::eShoot) {
        // The window is counted from the end of the wind-up, as in Blockable, but `attack.m_time` from its start. So
        // this window is too early by the length of the wind-up. All clients must compute it like this.
        if (const KeyFrame* release = clip->GetKeyFrame(kOnPrepareToShoot)) {
            start -= release->TimeAt(frameRate);
            end -= release->TimeAt(frameRate);
        }
    }
    // For a window from 0.4 to 0.8, a deviation of 0.25 and a timing ratio of 0.5, the length is
    // 0.4 and the shift 0.1. The block is then in time from 0.4 - 0.1 + 0.2 = 0.5 to 0.8 - 0.1 =
    // 0.7. Both ends are included.
    const Number length = end - start;
    const Number shift = length * deviation;
    return start - shift + length * timingRatio <= attack.m_time && attack.m_time <= end - shift;
}

Number AIUtils::GetStealRate(const Player& stealer, const Player& target) {
    constexpr Number kHolding = Number::Parts(0, 50), kWindingUp = Number::Parts(0, 200),
                     kBlockerBehind = Number::Parts(0, 50);
    const GameMatch& match = *stealer.match;
    if (stealer.m_position == PositionType::PT_C) return Number::zero;
    if (stealer.m_position != PositionType::PT_PG) {
        // Only point guards try to steal the ball near the basket or far away from it.
        const RoadPathManager& sectors = *match.m_RoadPathManager;
        const int32_t sector = sectors.CalcSectorIdx(target.position());
        // Sectors are numbered ring by ring, so dividing by the sectors per ring gives the ring.
        // With 12 per ring, sector 40 lies in ring 3. With 8 rings, only rings 3, 4 and 5 pass the
        // test below. A negative index means no steal.
        const int32_t ring = sector / sectors.m_angleNum();
        if (sector < 0 || ring < 3 || ring >= static_cast<int32_t>(sectors.m_DistanceList.size()) - 2) {
            return Number::zero;
        }
    }
    Number rate;
    if (IsIn(target, PlayerStateType::eHold) || IsIn(target, PlayerStateType::eStand)) {
        // Someone who just holds the ball is a less inviting target than someone winding up. A
        // wind-up that is forced does not count, and in other states the rate is zero.
        rate = kHolding;
    } else if (IsIn(target, PlayerStateType::ePrepareToShoot) && !target.m_bForceShoot) {
        rate = kWindingUp;
    } else {
        return Number::zero;
    }
    const UBasketball* ball = match.mCurScene->mBall();
    const PlayerList mates = TeamMatesOf(stealer);
    // If a mate could block at the ball's present place, a failed steal costs less, so the rate
    // rises by a fixed amount.
    const bool isSecured = std::any_of(mates.begin(), mates.end(), [ball](const Player* mate) {
        return BlockHelper::CanBlockInAreaWithCurrentSkills(*mate, ball) != nullptr;
    });
    return isSecured ? rate + kBlockerBehind : rate;
}

ScreenChance AIUtils::CanPickAndRoll(const Player& player) {
    const UBasketball* ball = player.match->mCurScene->mBall();
    const Player* holder = ball ? ball->m_owner() : nullptr;
    // Only a player without the ball whose team attacks can screen, and somebody must hold the
    // ball.
    if (player.m_team->m_role != MatchRole::eOffense || player.m_bWithBall() || !holder) return ScreenChance::None;
    if (holder->area == Area::eNear || holder->area == Area::eSpecial) return ScreenChance::None;
    for (const Player* mate : TeamMatesOf(player)) {
        // One screen at a time is enough for a team.
        if (IsIn(*mate, PlayerStateType::ePickAndRoll)) return ScreenChance::None;
    }
    const Player* defender = holder->m_defenseTarget;
    if (!defender || prValues[player.m_position] < prValues[defender->m_position]) return ScreenChance::None;

    // Seen from the holder's defender, the screener must stand in the direction in which the holder is moving.
    const Number angle = Vector3::Angle(holder->moveDirection, defender->GetDirToOther(&player));
    const Number dist = defender->GetDistToOther(&player);
    // The closer case is tested first and allows a wider angle. At 40 degrees, a distance of 0.5
    // gives InPosition but a distance of 2 gives None. At 20 degrees, a distance of 2 gives Near.
    if (angle <= Number::FromInt(45) && dist <= Number::Parts(0, 700)) return ScreenChance::InPosition;
    if (angle <= Number::FromInt(30) && dist <= Number::FromInt(3)) return ScreenChance::Near;
    return ScreenChance::None;
}

// --------------------------------------------------------------------------------------------------------- loose balls

namespace {

// Whether he would be the first of his team at a ball on the floor. Guards can dive for it, which shortens their way.
bool IsFirstAt(const Vector3& ball, const Player& player) {
    const Player* first = nullptr;
    Number leastTime = Number::max;
    for (const Player* member : *player.m_team) {
        Number way = MatchUtils::HorizonalDistance(member->position(), ball);
        // The dive is taken off the distance before dividing by the speed. A guard 6 away with a
        // dive of 2 and a speed of 4 needs 1 second, and so beats a centre 5 away at the same
        // speed, who needs 1.25. The result may be negative if the ball is within diving range,
        // which still compares correctly.
        if (AIUtils::IsGuard(member->m_position)) way -= PlayerState_BodyThrowCatch::GetMaxDistance(*member);
        const Number time = way / RunSpeed(*member, PlayerMovement::Type::eRunWithoutBall);
        if (time >= leastTime) continue;
        leastTime = time;
        first = member;
    }
    return first == &player;
}

// Whether he leaves the ball to a team-mate. The team-mate must be clearly nearer to `target`, and the `priority` of
// his playing position, such as centre, must be the same or higher.
bool LeavesToOther(const Vector3& target, const Player& player) {
    const Number way = MatchUtils::HorizonalDistance(player.position(), target);
    for (const Player* member : *player.m_team) {
        // A mate of lower priority never makes him give way, however near he is. A centre
        // therefore yields only to another centre.
        if (member == &player || priority[member->m_position] < priority[player.m_position]) continue;
        // With 4 to go, he yields to a mate who has 3.4 but not to one who has 3.5, since the lead
        // must exceed one half. Without this lead two players at nearly equal distances both go.
        if (way - MatchUtils::HorizonalDistance(member->position(), target) > Number::half) return true;
    }
    return false;
}

}  // namespace

bool AIUtils::ShouldTraceBall(const UBasketball* ball, const Player& player) {
    if (!ball) return false;
    const BallState state = ball->m_ballState();
    if (player.match->curState() == MatchStateType::eTipOff) {
        // At the tip-off only the first member of the team goes for a rebound ball. In other ball
        // states everybody may go.
        return state != BallState::eRebound || player.m_team->GetMember(0) == &player;
    }
    switch (state) {
        case BallState::eRebound:
            return !LeavesToOther(ball->position(), player);
        case BallState::eLoseBall:
            return IsFirstAt(ball->position(), player);
        case BallState::eUseBall_Shoot:
            // The ball must have left the shooter's hands. Distances are measured to the basket
            // rather than to the flying ball, because the rebound will come from there.
            return !ball->m_owner() && !LeavesToOther(player.match->mCurScene->mBasket->m_vShootTarget(), player);
        default:
            return false;
    }
}

Number AIUtils::CurrentRunSpeed(const Player& player) {
    return RunSpeed(player,
                    player.m_bWithBall() ? PlayerMovement::Type::eRunWithBall : PlayerMovement::Type::eRunWithoutBall);
}

// Compares straight ways at current speeds, ignoring obstacles and acceleration. With equal times
// the result is false whichever player comes first.
bool AIUtils::CanArriveBefore(const Player& player1, const Player& player2, const Vector3& target) {
    const auto timeOf = [&target](const Player& player) {
        return MatchUtils::HorizonalDistance(player.position(), target) / CurrentRunSpeed(player);
    };
    return timeOf(player1) < timeOf(player2);
}

namespace {

// The id makes the order strict for balls at the same distance. Without it std::sort could leave
// them in any order.
bool DistComparer(const AIUtils::BallDistance& a, const AIUtils::BallDistance& b) {
    return a.dist != b.dist ? a.dist < b.dist : a.ball->m_id < b.ball->m_id;
}

}  // namespace

// The entries hold plain pointers that do not keep the balls alive, so use `sorted` only while
// `ballList` or another owner still holds them.
void AIUtils::SortBallListByDistance(const std::vector<std::shared_ptr<UBasketball>>& ballList, const Vector3& position,
                                     std::vector<BallDistance>& sorted) {
    sorted.clear();
    for (const auto& ball : ballList) {
        if (ball->m_ballState() != BallState::eLoseBall || ball->m_owner()) continue;
        sorted.push_back({ball.get(), MatchUtils::HorizonalDistance(ball->position(), position)});
    }
    std::sort(sorted.begin(), sorted.end(), DistComparer);
}

bool AIUtils::IsSpecial(const BallDistance& entry) {
    return entry.ball->m_special;
}

// Follows the first basic rebound skill to its first action, then to that action's clip and key
// frame. If a link is missing, the result is zero, which callers cannot tell from an immediate
// reach.
Number AIUtils::TimeOfReach(const Player& player) {
    const SkillInstance* rebound = player.m_skillSystem->GetFirstBasicSkill(Command::Rebound);
    if (!rebound || rebound->skill->actions.empty()) return Number::zero;
    const Name clip = player.animMgr->GetOriginAction(rebound->skill->actions.front()->ClipFor(0).For(true));
    const AnimAttr* attr = player.m_animAttributes.GetAnimAttrById(PlayerStateType::eRebound, clip);
    const KeyFrame* reach = attr ? attr->GetKeyFrame(kOnRebound) : nullptr;
    return reach ? reach->TimeAt(player.animMgr->GetFrameRate(clip)) : Number::zero;
}

Number AIUtils::GetNPCReboundBallHeight(Number npcMaxHeight, Number playerMaxHeight, Number ballMaxHeight,
                                        Number npcHeightScale, Number playerHeightScale, Number ballHeightScale) {
    const Number npcHeight = npcMaxHeight * npcHeightScale;
    const bool isOutOfReach = ballMaxHeight > npcHeight;
    // The lower of the ball's height and his own reach is compared with the person's reach. With a
    // scaled reach of 3, a ball at 3.5 and a person reaching 2.8, he meets it at 2.8 *
    // playerHeightScale. If the person reaches 3.2, he meets it at 3.
    if ((isOutOfReach ? npcHeight : ballMaxHeight) >= playerMaxHeight) return playerMaxHeight * playerHeightScale;
    return isOutOfReach ? npcHeight : ballMaxHeight * ballHeightScale;
}

Number AIUtils::GetNPCReboundBallHeight(Number npcMaxHeight, Number ballHeight, Number npcHeightScale,
                                        Number ballHeightScale) {
    // Without a person to compare with, his unscaled reach is the limit. For a reach of 3 scaled
    // by 0.9, a ball at 3.2 is met at 2.7. A lower ball is met at its own height times
    // ballHeightScale.
    return ballHeight >= npcMaxHeight ? npcMaxHeight * npcHeightScale : ballHeight * ballHeightScale;
}

}  // namespace hc
